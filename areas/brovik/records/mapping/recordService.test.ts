/*
 * Checks that `requireRows` lets through rows within the wanted scope and otherwise throws the
 * message of their kind.
 */
import { requireRows } from './recordService';

test('an answer with the records of others is refused', () => {
  const mine = { where: { 'metadata->>tailorUid': 'ann' } };
  // One matching column of the two is enough.
  const linked = { either: { columns: ['business_a_uid', 'business_b_uid'], is: 'ann' } };
  expect(() => requireRows('BM_RECEIPT_API_ENABLED', [{ tailorUid: 'ann' }], mine)).not.toThrow();
  expect(() => requireRows('BM_RECEIPT_API_ENABLED', [{ tailorUid: 'bob' }], mine)).toThrow(
    'Receipt response outside scope.',
  );
  expect(() =>
    requireRows('BM_B2B_API_ENABLED', [{ business_b_uid: 'ann' }], linked),
  ).not.toThrow();
  expect(() => requireRows('BM_B2B_API_ENABLED', [{ business_b_uid: 'bob' }], linked)).toThrow(
    'B2B response outside scope.',
  );
  // An object instead of a list fails before a row is compared.
  expect(() => requireRows('BM_B2B_API_ENABLED', {}, linked)).toThrow(
    'B2B response outside scope.',
  );
});
