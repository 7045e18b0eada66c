/*
 * Derives how a claim is presented: the heading it stands under, the words for its backing, and
 * whether it is still open to confirmation. Nothing is stored here; the results come from the
 * claims passed in. Wording and openness share the threshold `soughtConfirmations`, so a claim
 * whose count reaches it also stops being open.
 */
import { checkedBy } from '@/contract/biography/presentation';
import { type MirelClaim, soughtConfirmations } from '@/contract/biography/records';

const groups = {
  professional_identity: 'Professional Identity',
  profession: 'Professional Identity',
  specialisation: 'Professional Identity',
  education: 'Education',
  employment: 'Employment History',
  skill: 'Skills',
  certification_licence: 'Certifications',
  language: 'Languages',
  business_affiliation: 'Businesses & Affiliations',
  project_portfolio: 'Projects & Portfolio',
  achievement: 'Achievements',
  professional_membership: 'Professional Membership',
  professional_activity: 'Orvanta Activity',
} as const;

export type ClaimGroup = (typeof groups)[keyof typeof groups] | 'Professional Story';

/**
 * Looks at own keys only: with `in`, a kind such as `toString` would pass and index an inherited
 * function.
 */
const isKnown = (kind: string): kind is keyof typeof groups => Object.hasOwn(groups, kind);

function groupOf({ category, claim_type }: MirelClaim): ClaimGroup {
  // The category goes first; the type decides only when the category is no key of `groups`.
  const kind = [category, claim_type].find(isKnown);
  return kind ? groups[kind] : 'Professional Story';
}

/** In the order in which the groups first occur. */
export function groupClaims(claims: readonly MirelClaim[]): [ClaimGroup, MirelClaim[]][] {
  const grouped = new Map<ClaimGroup, MirelClaim[]>();
  for (const claim of claims) {
    const group = groupOf(claim);
    grouped.set(group, [...(grouped.get(group) ?? []), claim]);
  }
  return [...grouped];
}

/** Who stands behind a claim, in a few words. */
export function evidence(claim: MirelClaim): string {
  const { attestation_count: count, attestation_status } = claim;
  const checked = checkedBy(claim);
  if (checked) return checked;
  // The text names the threshold, not the count: with 3 sought, 5 attestations still read “3
  // verified”.
  if (count >= soughtConfirmations || attestation_status === 'community_attested') {
    return `${soughtConfirmations} verified`;
  }
  return count >= 1 ? `${count} of ${soughtConfirmations}` : 'Claimed';
}

/** Whether contacts can be asked to confirm it. */
export const canBeConfirmed = (claim: MirelClaim): boolean =>
  claim.claim_origin === 'user' &&
  claim.requires_community_attestation !== false &&
  claim.attestation_count < soughtConfirmations;
