/*
 * Checks the rules on which giving work to another business rests: which scopes clash, which
 * sublets belong to an order, which keys are stripped before sharing, and whose measurements are
 * shared. Most records are built through the same row readers as in the app, so the cases also
 * depend on the defaults those fill in.
 */
import { changedClient } from '../records/people/clients';
import { brovikOrderFromRow } from '../records/work/orders';
import { stripSubletPrivateKeys } from '../records/work/subletOffers';
import { type BrovikSublet, subletOf } from '../records/work/sublets';
import { sharedOf } from './offers';
import { emptyDraft, findScopeConflicts, type SubletScope } from './scopes';
import { childSubletsOf } from './sublets';

/**
 * Later fields win, so a row can replace the order or the mode. Rows without a status count as
 * active, or the first case would find no conflict.
 */
const subletWith = (fields: object): BrovikSublet =>
  subletOf({ id: 'SLT-1', parent_order_id: 'BM-1', scope_mode: 'parts', ...fields });

// Case and outer blanks are ignored, but stages and free words are compared apart: "sewing" in
// words doesn't clash with the stage Sewing. An approved sublet still blocks its scope, a
// completed one doesn't.
test.each<[string, object, Partial<SubletScope>, boolean]>([
  ['the same stage', { scope_items: [' sewing'] }, { scopeItems: ['Sewing'] }, true],
  ['another stage', { scope_items: ['Cutting'] }, { scopeItems: ['Sewing'] }, false],
  ['the same words', { custom_scope: 'lining' }, { customScope: ' Lining' }, true],
  ['a stage in words', { scope_items: ['Sewing'] }, { customScope: 'sewing' }, false],
  ['all of it', { scope_mode: 'whole' }, { scopeItems: ['Sewing'] }, true],
  ['what is given back', { scope_mode: 'whole', status: 'approved' }, { customScope: 'x' }, true],
  ['what has ended', { scope_mode: 'whole', status: 'completed' }, { customScope: 'x' }, false],
  ['another order', { scope_mode: 'whole', parent_order_id: '2' }, { customScope: 'x' }, false],
])('nobody is offered what others work on: %s', (_, sublet, scope, isTaken) => {
  const offered = { ...emptyDraft, scopeMode: 'parts', ...scope };
  expect(findScopeConflicts(offered, 'BM-1', [subletWith(sublet)])).toHaveLength(isTaken ? 1 : 0);
});

test.each<[string, { id?: string; serial?: string; origin?: string }, boolean]>([
  ['its id', { id: 'BM-1' }, true],
  ['its number', { serial: '0418' }, true],
  ['the same number elsewhere', { serial: '0418', origin: 'other' }, false],
  ['no number', { serial: '' }, false],
])('an order knows its sublets by %s', (_, { id = '', serial = '', origin = 'me' }, isChild) => {
  // The sublet and the order get the same serial, so in the serial cases only the origin differs.
  // Two empty serials must not match, or unnumbered sublets would all belong to any unnumbered
  // order.
  const parent = { parent_order_id: id, parent_order_serial: serial };
  const sublet = subletWith({ ...parent, origin_business_uid: origin });
  const order = { id: 'BM-1', serialNo: serial, businessUid: 'me' };
  expect(childSubletsOf([sublet], order)).toEqual(isChild ? [sublet] : []);
});

test('partners learn nothing of the client or the money', () => {
  const row = {
    label: 'Chest',
    value: 40,
    clientName: 'Ada',
    notes: [{ phoneNumber: 1, ease: 2 }],
  };
  // The capital in "Amount" and the phone number inside the nested notes show that keys are
  // matched regardless of case and at every depth used here.
  expect(stripSubletPrivateKeys([{ ...row, Amount: 5, private: true }])).toEqual([
    { label: 'Chest', value: 40, notes: [{ ease: 2 }] },
  ]);
});

test('partners get the measurements of the order, else those in the client book', () => {
  const [waist, hip] = [
    { label: 'Waist', value: '88' },
    { label: 'Hip', value: ' ' },
  ];
  const ada = changedClient(undefined, 'CL-1', { name: 'Ada', measurements: [waist, hip] });
  const order = brovikOrderFromRow({ id: 'BM-1', client_id: 'CL-1' });
  // The order has no measurements, so the book's are used; the hip is left out because its value
  // is blank.
  expect(sharedOf(order, [ada]).measurements).toEqual([{ ...waist, takenBy: 'tailor' }]);
  const requested = { ...order, measurements: [{ label: 'Waist', value: '90' }] };
  expect(sharedOf(requested, [ada]).measurements).toMatchObject([
    { value: '90', takenBy: 'client' },
  ]);
  // Also if the tailor has accepted the request only after that.
  const accepted = { ...requested, requestedAt: 1000, createdAt: 3000 };
  // Measured at 2000, which is after the request at 1000 but before the order was created at 3000.
  // The book wins, so the time of the request is what counts.
  const since = { ...ada, measuredAt: 2000 };
  expect(sharedOf(accepted, [since]).measurements).toMatchObject([{ takenBy: 'tailor' }]);
});
