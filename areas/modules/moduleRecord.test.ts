/*
 * Checks that version parts compare as numbers, with missing or unreadable ones as zero.
 */
import { compareVersion } from './moduleRecord';

test.each([
  ['0.1.32', '0.1.4', 1],
  ['0.1.4', '0.2', -1],
  ['1.0', '1.0.0', 0],
  ['1.x', '1.0', 0],
])('%s against %s is %i', (a, b, result) => {
  expect(compareVersion(a, b)).toBe(result);
});
