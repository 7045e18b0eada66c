/*
 * Carries out what staff decide about a verification profile: approving, holding or rejecting it,
 * and giving its owner a business badge. Both functions hand runAction a write, an audit entry and
 * the messages to show. A decision is merged into the profile's own document, while a badge goes
 * into the metadata of the user's profile. The verificationReview store holds the profile that is
 * open, and a decision's close step empties it.
 */
import { createStore } from 'zustand/vanilla';

import { updateUserProfile } from '@/areas/account/profiles/usersRepository';
import { firstText } from '@/base/fields';
import type { VerificationProfile } from '@/contract/verificationDesk';
import { sbSupabase } from '@/server/documents';
import { pageState } from '@/store/pageState';
import type { NewAuditEntry } from '../audit/auditLog';
import type { ConsolePage } from '../consolePage';
import type { DocumentRow } from '../liveList';
import { notYourRole } from '../roles';
import { runAction } from '../runAction';
import { profilesTable, userOf } from './verificationProfiles';

/** The profile under review, as it was when it was opened. */
export const verificationReview = pageState(() =>
  createStore<{ profile: VerificationProfile | null }>(() => ({ profile: null })),
);

interface Decision {
  /**
   * Also used to build field names: 'held' leads to heldByUid and heldAt. A new status therefore
   * means new fields in the document.
   */
  status: 'approved' | 'held' | 'rejected';
  /** What is noted, if the staff give no reason of their own. */
  reason: Record<string, string>;
  action: NewAuditEntry['action'];
  summary: string;
  success: string;
  failure: string;
}

/**
 * The key within each reason is the field that the note is stored under. With satisfies the
 * entries are checked against Decision, while the three names stay known to the type of
 * decideVerification's name.
 */
const decisions = {
  approveVerification: {
    status: 'approved',
    reason: { approvalNote: 'Approved from Orvanta Ridaviv Ozozaz' },
    action: 'verification_approved',
    summary: 'Verification profile approved from Ridaviv Ozozaz',
    success: 'Verification approved ✓',
    failure: 'Verification approval failed',
  },
  holdVerification: {
    status: 'held',
    reason: { holdReason: 'Held for manual verification review' },
    action: 'verification_held',
    summary: 'Verification profile placed on hold from Ridaviv Ozozaz',
    success: 'Verification placed on hold ✓',
    failure: 'Verification hold failed',
  },
  rejectVerification: {
    status: 'rejected',
    reason: { rejectionReason: 'Rejected by Ridaviv Ozozaz verification review' },
    action: 'verification_rejected',
    summary: 'Verification profile rejected from Ridaviv Ozozaz',
    success: 'Verification rejected',
    failure: 'Verification rejection failed',
  },
} satisfies Record<string, Decision>;

/**
 * Can be changed by whoever has seen the last decision, which is the one that counts. The profile also keeps the
 * others.
 */
export function decideVerification(
  page: ConsolePage,
  name: keyof typeof decisions,
  profile: DocumentRow,
  ownReason = '',
): Promise<void> {
  const { status, reason, action, summary, success, failure } = decisions[name];
  // A reason of nothing but spaces counts as none, and the default text is used.
  const note = ownReason.trim();
  const userId = userOf(profile);
  return runAction(page, {
    write(staff) {
      // Taken once, so that the time of the decision and updatedAt are equal.
      const now = new Date().toISOString();
      // Holding with the reason "Blurred photo" gives holdReason "Blurred photo",
      // commandCenterStatus "held", heldByUid and heldAt. The two decided fields record which
      // account the decision was about and which state of the profile the staff had before them.
      const decision = {
        ...(note ? Object.fromEntries(Object.keys(reason).map((field) => [field, note])) : reason),
        commandCenterStatus: status,
        decidedAccountId: profile.latestAccountId,
        decidedAfter: profile.updated_at,
        [`${status}ByUid`]: staff.uid,
        [`${status}At`]: now,
        updatedAt: now,
      };
      // Merging leaves the other fields alone, so approvedAt is still there after a later hold.
      // Without it the document would be replaced by these few fields.
      return sbSupabase().collection(profilesTable).doc(userId).set(decision, { merge: true });
    },
    audit: {
      action,
      targetType: 'wallet_verification_profile',
      targetId: userId,
      summary,
      metadata: {
        latestAccountName: firstText(profile, 'latestAccountName'),
        latestBankName: firstText(profile, 'latestBankName'),
        ...(status === 'approved' && {
          personalAccountVerified: profile.personalAccountVerified === true,
          businessAccountVerified: profile.businessAccountVerified === true,
        }),
      },
    },
    // Lets go of the reviewed profile, so that the store no longer points to one that has been
    // decided.
    close: () => verificationReview(page).setState({ profile: null }),
    success,
    failure,
  });
}

export type BusinessBadge = 'unverified' | 'verified_business' | 'verified_owner_business';

/**
 * Separate from the decision above: it leaves commandCenterStatus as it is, and passes no close
 * step, so the open review is not emptied from here.
 */
export function assignBadge(
  page: ConsolePage,
  profile: DocumentRow,
  badge: BusinessBadge,
): Promise<void> {
  const userId = userOf(profile);
  return runAction(page, {
    async write(staff) {
      // A number of milliseconds, unlike the ISO text that decideVerification writes. Code that
      // reads both must keep them apart.
      const now = Date.now();
      const metadata = {
        businessVerificationStatus: badge,
        businessVerificationApprovedBy: staff.uid,
        businessVerificationApprovedAt: now,
        businessVerificationUpdatedAt: now,
      };
      // The database skips profiles that one may not change, without an error.
      if (!(await updateUserProfile(userId, { metadata }))) {
        // Without this, write would end normally although nothing had been changed.
        throw new Error(notYourRole);
      }
    },
    audit: {
      action: 'business_badge_assigned',
      targetType: 'business_badge',
      targetId: userId,
      summary: `Business badge updated to ${badge}`,
      metadata: { badge },
    },
    success: 'Business badge updated ✓',
    failure: 'Badge update failed',
  });
}
