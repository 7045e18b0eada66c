/*
 * Checks financeOf by merging each case's differences over the full defaults, so every row also
 * proves that the fields it doesn't name keep their default.
 */
import { financeOf } from './platformFinance';

test.each([
  ['nothing is stored yet', {}, {}],
  [
    'only false switches a tax off',
    { vatEnabled: null, vanticEnabled: false },
    { vanticEnabled: false },
  ],
  [
    'older settings name the service charge',
    { orvantaServiceChargePercent: 2 },
    { vanticPercent: '2' },
  ],
])('%s', (_, stored, different) => {
  expect(financeOf(stored)).toEqual({
    currency: 'NGN',
    vatEnabled: true,
    vatPercent: '0',
    vanticEnabled: true,
    vanticPercent: '0',
    ...different,
  });
});
