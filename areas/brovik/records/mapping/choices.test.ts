/*
 * Checks what `mapFields` makes of values of the wrong kind, and whether a field or its column
 * name wins in `columnsEach`.
 */
import { columnsEach, filled, given, listIn, mapFields, objectIn, sameNames } from './choices';

test('what another phone has written in place of a text, a list or a record counts as nothing', () => {
  const table = {
    title: filled('.title', 'title').or(''),
    price: given('.price').number(),
    items: listIn('.items'),
    policy: objectIn('.policy'),
    ...sameNames({ colour: '', sizes: [] as string[], metadata: {} }),
  };
  const row = { title: 'Agbada', colour: ['red'], sizes: 'L', metadata: 'none' };
  // `given` skips the array in `price` and finds null, which `number()` turns into 0.
  const extras = { title: { a: 1 }, price: [5], items: { a: 1 }, policy: 'v1' };
  expect(mapFields(table, row, extras)).toEqual({
    title: 'Agbada',
    price: 0,
    items: [],
    policy: null,
    colour: '',
    sizes: [],
    metadata: {},
  });
});

test('a column is filled from the field, else from what a record has under the name of the column', () => {
  const table = { ...columnsEach('jobRef shopId', filled), ...columnsEach('paidAmount', given) };
  // `filled` passes over the empty `jobRef` and takes `job_ref`, but `given` stops at the 0 in
  // `paidAmount`, so the 5 is not used.
  const record = { jobRef: '', job_ref: 'OVJ-1', shopId: 'A', shop_id: 'B', paidAmount: 0 };
  const row = { job_ref: 'OVJ-1', shop_id: 'A', paid_amount: 0 };
  expect(mapFields(table, { ...record, paid_amount: 5 })).toEqual(row);
});
