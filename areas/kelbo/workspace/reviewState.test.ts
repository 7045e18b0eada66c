/*
 * Checks which of level and decision wins: ends such as "revoked" from either side, then a known
 * decision, then the level, whatever the case or the surrounding spaces.
 */
import { getKelboDashboardReviewState } from './reviewState';

test.each([
  ['business-verified', ' Approved ', 'approved'],
  ['revoked', 'approved', 'revoked'],
  ['business-verified', 'suspended', 'suspended'],
  ['suspended', 'revoked', 'revoked'],
  ['identity-verified', '', 'unknown'],
  ['pending', 'withdrawn', 'pending'],
  ['Enhanced-Verified', '', 'approved'],
])('level "%s" with the decision "%s" is %s', (verification_level, decision, state) => {
  const review = decision ? { decision, decided_at: '', reason: '' } : undefined;
  expect(getKelboDashboardReviewState({ verification_level, review })).toBe(state);
});
