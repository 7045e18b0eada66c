/*
 * Begins six loads that end only when the test says so, and follows the order in which loadInTurn
 * starts them.
 */
import { loadInTurn } from './loadInTurn';

test('of many files, the newest load first, and those that nobody sees any more hold up none', async () => {
  const begun: number[] = [];
  const ends: (() => void)[] = [];
  const leaves = [1, 2, 3, 4, 5, 6].map((ts) =>
    loadInTurn(ts, () => {
      begun.push(ts);
      return new Promise((resolve) => ends.push(resolve));
    }),
  );
  await Promise.resolve();
  expect(begun).toEqual([6, 5, 4]);
  // One that waits, and one whose download hangs.
  leaves[2]!();
  // File 3 was only waiting, so its leaving began nothing; file 6 is running, so its place goes to
  // 2.
  leaves[5]!();
  expect(begun).toEqual([6, 5, 4, 2]);
  for (const end of ends.splice(0)) end();
  await new Promise(setImmediate);
  expect(begun).toEqual([6, 5, 4, 2, 1]);
  for (const end of ends) end();
});
