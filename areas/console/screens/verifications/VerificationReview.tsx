/*
 * Lets staff decide on the profile that the queue put into the review store. VerificationReview
 * mounts a Review for it, which shows the facts, takes a reason, and offers the decisions and the
 * business badges. Closing sets the profile back to null, and that unmounts the panel. The case
 * history below reads the live audit log instead of the profile.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { firstText } from '@/base/fields';
import { inTitle, inWords, shortIds } from '@/base/inWords';
import type { VerificationProfile } from '@/contract/verificationDesk';
import { Button } from '@/ui/Button';
import { SectionLabel } from '@/ui/SectionLabel';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { verificationAudits } from '../../audit/auditLog';
import {
  assignBadge,
  type BusinessBadge,
  decideVerification,
  verificationReview,
} from '../../verifications/decisions';
import { accountOf, userOf } from '../../verifications/verificationProfiles';
import { actionTitle } from '../pieces/actionTitle';
import { NamedText } from '../pieces/NamedText';
import { ReviewPanel } from '../pieces/ReviewPanel';
import { useConsole, useRows } from '../useConsole';

/**
 * The label on the button, then the value handed to assignBadge. The value is also the React key,
 * and "unverified" is the one drawn as danger.
 */
const badges: [label: string, badge: BusinessBadge][] = [
  ['VERIFIED BUSINESS', 'verified_business'],
  ['VERIFIED OWNER BUSINESS', 'verified_owner_business'],
  ['UNVERIFIED BUSINESS', 'unverified'],
];

/**
 * Strict like the queue: anything but true is NOT VERIFIED. "as const" keeps the colour a literal
 * type, as a plain string would be too wide for a colour name.
 */
const verified = (label: string, isVerified: unknown) =>
  isVerified === true
    ? ({ label, value: 'VERIFIED', color: 'success' } as const)
    : ({ label, value: 'NOT VERIFIED', color: 'mutedText' } as const);

export function VerificationReview() {
  // This is the profile as it was when REVIEW was pressed. The component follows the review store
  // and not the queue, so a row that changes there doesn't change the facts shown here.
  const profile = useStore(verificationReview(useConsole()), (state) => state.profile);
  // The key starts a new Review for another profile, so a reason typed for one person can't be
  // sent with the decision on the next.
  return profile && <Review key={profile.id} profile={profile} />;
}

function Review({ profile }: { profile: VerificationProfile }) {
  const page = useConsole();
  // Kept only while this case is open; closing it drops the text.
  const [reason, setReason] = useState('');
  // Makes a press handler for the named decision. The handler is made anew on each render and so
  // carries the reason as last typed. The names come from the parameter type of
  // decideVerification, so a wrong one doesn't compile. Badges go through assignBadge, which isn't
  // given the reason.
  const decide = (name: Parameters<typeof decideVerification>[1]) => () =>
    void decideVerification(page, name, profile, reason);
  return (
    <ReviewPanel
      title="VERIFICATION REVIEW"
      subject="Verification Profile"
      reason={reason}
      onReason={setReason}
      onClose={() => verificationReview(page).setState({ profile: null })}
      facts={[
        { label: 'User UID', value: shortIds(userOf(profile)) || 'Unknown' },
        { label: 'Owner of the Wallet', value: profile.ownerName || 'Without a name' },
        {
          label: 'Latest Account Name',
          value: firstText(profile, 'latestAccountName') || 'Not available',
        },
        { label: 'Bank', value: accountOf(profile) || 'Not available' },
        {
          label: 'Name Match',
          value: inTitle(firstText(profile, 'nameMatchStatus') || 'not_checked'),
          color: 'warning',
        },
        verified('Personal', profile.personalAccountVerified),
        verified('Business', profile.businessAccountVerified),
      ]}
    >
      <Button
        compact
        icon="checkmark"
        label="APPROVE VERIFICATION"
        onPress={decide('approveVerification')}
      />
      <Button
        compact
        icon="pause"
        kind="quiet"
        label="HOLD VERIFICATION"
        onPress={decide('holdVerification')}
      />
      <Button
        compact
        icon="close"
        kind="danger"
        label="REJECT VERIFICATION"
        onPress={decide('rejectVerification')}
      />
      <SectionLabel style={styles.title}>BUSINESS BADGE GOVERNANCE</SectionLabel>
      {badges.map(([label, badge]) => (
        <Button
          key={badge}
          compact
          kind={badge === 'unverified' ? 'danger' : 'quiet'}
          label={label}
          onPress={() => void assignBadge(page, profile, badge)}
        />
      ))}
      <SectionLabel style={styles.title}>VERIFICATION CASE HISTORY</SectionLabel>
      <CaseHistory userId={userOf(profile)} />
      <Text variant="caption" color="mutedText">
        Identity override controls will move to the Web Ridaviv Ozozaz security layer.
      </Text>
    </ReviewPanel>
  );
}

/**
 * Applied after filtering, so these are six entries of this person and not of the whole log. Of 9
 * matches the first 6 in the order of the list are shown, with no button for the others.
 */
const maxHistory = 6;

/** Live, unlike the profile above it. */
function CaseHistory({ userId }: { userId: string }) {
  // Matches the id of the user and not that of the profile, the same value the facts show in
  // short. The filter runs outside the store's selector because it makes a new array each time,
  // which a selector would report as a change.
  const entries = useRows(verificationAudits).filter(({ targetId }) => targetId === userId);
  if (!entries.length) {
    return (
      <Text variant="note" color="mutedText">
        No case history yet for this verification profile.
      </Text>
    );
  }
  // Action, summary and actor can each be missing, and each has words to stand in for it. The
  // actor goes through NamedText, so an id can be shown as a name once that is known.
  return entries.slice(0, maxHistory).map(({ id, action, summary, actorUid }) => (
    <View key={id} accessible style={styles.event}>
      <Text variant="label">{actionTitle(action, 'verification_event')}</Text>
      <Text variant="note" color="softText">
        {inWords(summary) || 'Verification governance event'}
      </Text>
      <NamedText variant="caption" color="mutedText">
        {actorUid || 'unknown actor'}
      </NamedText>
    </View>
  ));
}

/**
 * The margin sets each section label apart from the buttons above it.
 */
const styles = StyleSheet.create({ title: { marginTop: spacing.small }, event: { gap: 2 } });
