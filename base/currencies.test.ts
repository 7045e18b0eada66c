/*
 * Checks the order of the currency list, and that a search keeps it.
 */
import { currencies, findCurrencies } from './currencies';

test('all 143 currencies are listed once, the most used ones first', () => {
  const codes = currencies.map(({ code }) => code);
  expect(new Set(codes).size).toBe(143);
  expect(codes.slice(0, 7)).toEqual(['NGN', 'USD', 'GBP', 'EUR', 'GHS', 'KES', 'ZAR']);
  // `sort` changes its array in place, so it gets a slice of its own.
  expect(codes.slice(7)).toEqual(codes.slice(7).sort());
});

test.each([
  ['dollar', 'USD', 'AUD'],
  ['ng', 'NGN', 'KES'],
])('“%s” finds codes and names, in the order of the list', (search, ...first) => {
  // “ng” is in the code NGN, but KES can only be found by its name.
  const found = findCurrencies(search).map(({ code }) => code);
  expect(found.slice(0, 2)).toEqual(first);
});
