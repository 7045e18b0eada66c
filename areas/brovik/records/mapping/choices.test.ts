import { filled, given, listIn, mapFields, objectIn, sameNames } from './choices';

test('what another phone has written in place of a text, a list or a record counts as nothing', () => {
  const table = {
    title: filled('.title', 'title').or(''),
    price: given('.price').number(),
    items: listIn('.items'),
    policy: objectIn('.policy'),
    ...sameNames({ colour: '', sizes: [] as string[], metadata: {} }),
  };
  const row = { title: 'Agbada', colour: ['red'], sizes: 'L', metadata: 'none' };
  const copy = { title: { a: 1 }, price: [5], items: { a: 1 }, policy: 'v1' };
  expect(mapFields(table, row, copy)).toEqual({
    title: 'Agbada',
    price: 0,
    items: [],
    policy: null,
    colour: '',
    sizes: [],
    metadata: {},
  });
});
