/*
 * Checks the search for fabrics and the test for custom names.
 */
import type { BrovikGlobalFabric } from '../records/work/garmentLibrary';
import { isCustomFabric, matchingFabrics } from './library';

const fabric = (name: string, ...aliases: string[]) =>
  ({ id: name, name, slug: '', aliases, searchTerms: ['cotton'] }) as unknown as BrovikGlobalFabric;

test('a fabric is found by its other names, and only unknown ones are custom', () => {
  const fabrics = [fabric('Ankara', 'Wax Print'), fabric('Adire')];
  expect(matchingFabrics(fabrics, ' wax ').map(({ name }) => name)).toEqual(['Ankara']);
  // All 200 match by their search term, and the limit cuts them to 80.
  expect(matchingFabrics(Array(200).fill(fabric('Ankara')), 'COTTON')).toHaveLength(80);
  // "Wax" is only part of an alias, so it counts as custom; a blank never does.
  const names = ['wax print ', 'ankara', 'Wax', ' '];
  expect(names.map((name) => isCustomFabric(fabrics, name))).toEqual([false, false, true, false]);
});
