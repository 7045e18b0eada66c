/*
 * Checks that words of the name match in any order, as do part of the number and empty text.
 */
import { fitsPerson } from './fitsPerson';

const tunde = { name: 'Túndé Okafor', phone: '+2348031234567' };

test.each([
  ['okafor tunde', true],
  ['tunde bello', false],
  ['0803 123', true],
  ['', true],
])('whether "%s" finds Tunde Okafor: %s', (text, isFound) => {
  expect(fitsPerson(tunde, text)).toBe(isFound);
});
