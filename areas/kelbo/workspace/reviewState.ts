/*
 * Reduces a business's level, decision and requested corrections to the one state to show. The
 * order of the checks is the rule: an end from either field comes first, then corrections, then a
 * known decision, and the level last.
 */
import { correctionsOf, type KelboOwnedBusiness } from '@/contract/kelbo/ownBusinesses';

const decisions = ['approved', 'pending', 'appeal', 'rejected'] as const;

/** Approved, suspended and revoked ones are registered businesses, all others applications. */
export type KelboReviewState =
  (typeof decisions)[number] | 'corrections requested' | 'suspended' | 'revoked' | 'unknown';

const plain = (value: string | undefined) => (value ?? '').trim().toLowerCase();

export function getKelboDashboardReviewState(
  business: Pick<KelboOwnedBusiness, 'review' | 'verification_level' | 'registration'>,
): KelboReviewState {
  const { review, verification_level } = business;
  const decision = plain(review?.decision);
  const level = plain(verification_level);
  // "revoked" is tried first: a suspended level with a revoked decision gives "revoked".
  for (const end of ['revoked', 'suspended'] as const) {
    if (level === end || decision === end) return end;
  }
  if (correctionsOf(business)) return 'corrections requested';
  const decided = decisions.find((one) => one === decision);
  if (decided) return decided;
  if (level === 'business-verified' || level === 'enhanced-verified') return 'approved';
  return level === 'pending' ? 'pending' : 'unknown';
}
