/*
 * Pins the wording of a claim's evidence, whether it is still open to confirmation, and the group
 * it falls into.
 */
import { mirelClaim } from '@/contract/biography/records';
import { canBeConfirmed, evidence, groupClaims } from './claims';

/**
 * The given fields come last, so a row can replace the origin `user`, as the fifth one does.
 */
const claimOf = (fields: object) => mirelClaim.verify({ claim_origin: 'user', ...fields });

test.each([
  [{ attestation_count: 5, attestation_status: 'partially_attested' }, '3 verified', false],
  [{ verification_status: 'source_verified', attestation_count: 2 }, 'Source verified', true],
  [{ attestation_count: 2 }, '2 of 3', true],
  [{ requires_community_attestation: false }, 'Claimed', false],
  [{ claim_origin: 'orvanta' }, 'Claimed', false],
  [{}, 'Claimed', true],
])('%j counts as “%s”', (fields, text, isOpen) => {
  const claim = claimOf(fields);
  expect([evidence(claim), canBeConfirmed(claim)]).toEqual([text, isOpen]);
});

test('claims stand in groups, by category or type', () => {
  const claims = [
    claimOf({ id: '1', category: 'skill' }),
    claimOf({ id: '2', claim_type: 'education' }),
    claimOf({ id: '3', category: 'skill' }),
    claimOf({ id: '4', category: 'business' }),
  ];
  // Claims 1 and 3 share a heading although 2 stands between them; `business` is no known kind, so
  // claim 4 takes the fallback.
  expect(groupClaims(claims).map(([group, own]) => [group, ...own.map(({ id }) => id)])).toEqual([
    ['Skills', '1', '3'],
    ['Education', '2'],
    ['Professional Story', '4'],
  ]);
});
