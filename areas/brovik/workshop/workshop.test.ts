/*
 * Checks how orders are sorted onto the board and counted per tailor, and how typed quantities and
 * costs become numbers. The orders are plain objects from one helper.
 */
import { completeOrder } from '../orders/orders';
import type { BrovikStaffMember } from '../records/people/staff';
import { emptyMaterial, exactly, materialIn, numberIn } from './inventory';
import { boardOf, productionFigures } from './production';
import { workloadOf } from './staff';

/**
 * The status doubles as the id, so two orders of one test need different statuses to stay
 * distinct.
 */
const order = (status: string, assignedTailorId = '', assignedTailorName = '') =>
  completeOrder({ id: status, status, assignedTailorId, assignedTailorName });

test('the board has a column for every stage, and finds none of "in progress" lost', () => {
  const columns = boardOf([order('cancelled'), order('in_progress'), order('draft')]);
  expect(columns).toHaveLength(13);
  expect(columns.filter(({ orders }) => orders.length).map(({ label }) => label)).toEqual([
    'Sewing',
    'cancelled',
    'draft',
  ]);
});

test('work is counted by id, then by name', () => {
  const orders = [
    order('sewing', 'T1', 'Blessing'),
    order('delivered', 'T1', 'Blessing Etim'),
    order('ready', '', 'Blessing'),
    order('pending'),
    order('cancelled'),
  ];
  // One of five orders is delivered, which makes 20 percent. T1 keeps the first name seen for it,
  // and the order with only a name gets a row of its own.
  const figures = productionFigures(orders);
  expect(figures).toMatchObject({ active: 1, assigned: 3, unassigned: 2, completion: 20 });
  expect(figures.workload.map(({ label, total }) => [label, total])).toEqual([
    ['Blessing', 2],
    ['Unassigned', 2],
    ['Blessing', 1],
  ]);
  // Her code is T1, and one order only has her name.
  const blessing = { id: 'STAFF-9', code: 'T1', name: 'Blessing' } as unknown as BrovikStaffMember;
  // Two orders match by code and one by name. One of these three is completed, so the rate is 33.
  expect(workloadOf(blessing, orders)).toEqual({
    total: 3,
    active: 2,
    ready: 1,
    completed: 1,
    completionRate: 33,
  });
});

test.each([
  ['12,500', 12_500],
  ['1,250,000.5', 1_250_000.5],
  ['3,5', 3.5],
  ['3,50', 3.5],
  ['-1', Number.NaN],
  ['a few', Number.NaN],
])('a quantity of "%s" is %d', (typed, expected) => {
  // `toBe` compares with `Object.is`, so NaN matches NaN here.
  expect(numberIn(typed)).toBe(expected);
});

test('a cost that can’t be read makes no material', () => {
  const lace = { ...emptyMaterial, name: 'Lace', qty: '1' };
  expect(materialIn({ ...lace, cost: '4,000.50' })).toMatchObject({ cost: 4000.5 });
  expect(materialIn({ ...lace, cost: '900,000,000,000' })).toBeNull();
});

// In floating point the difference is 1.1999999999999997.
test('quantities stay as people count them', () => expect(exactly(2.3 - 1.1)).toBe(1.2));
