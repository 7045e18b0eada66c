/*
 * Lists verification profiles through Queue, ten at a time, so 25 open ones show as 10, 20 and
 * then 25. REVIEW puts the profile into the review store, which is what opens VerificationReview.
 */
import { firstText } from '@/base/fields';
import { verificationReview } from '../../verifications/decisions';
import { accountOf, verificationQueue } from '../../verifications/verificationProfiles';
import { Queue } from '../pieces/Queue';
import { useConsole } from '../useConsole';

/**
 * Only a real true counts as verified; a missing value or the text "true" gives NO.
 */
const yesOrNo = (isVerified: unknown) => (isVerified === true ? 'VERIFIED' : 'NO');

export function VerificationQueue() {
  const review = verificationReview(useConsole());
  return (
    <Queue
      title="VERIFICATION QUEUE"
      list={verificationQueue}
      max={10}
      empty={{
        icon: 'shield-checkmark-outline',
        title: 'No verification records',
        note: 'Cofra personal and business verification profiles will appear here.',
      }}
      describe={(profile) => {
        const bank = accountOf(profile) || 'No bank';
        // A profile with neither account nor match status reads "No bank · no_match_status", so
        // its line is never blank.
        const match = firstText(profile, 'nameMatchStatus') || 'no_match_status';
        return {
          title: firstText(profile, 'latestAccountName', 'uid') || 'Verification Profile',
          notes: [
            `Personal: ${yesOrNo(profile.personalAccountVerified)} · Business: ${yesOrNo(profile.businessAccountVerified)}`,
            `${bank} · ${match}`,
            `Owner: ${profile.ownerName || 'Without a name'}`,
          ],
          buttons: [{ label: 'REVIEW', onPress: () => review.setState({ profile }) }],
        };
      }}
    />
  );
}
