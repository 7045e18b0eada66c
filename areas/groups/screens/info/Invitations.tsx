/*
 * Lists the group's invitations with their status and lets a manager revoke a pending one or
 * repeat one that came to nothing. One expiry, chosen above the list, is passed down to all
 * entries and goes along when an invitation is reissued. Each entry follows the task named by its
 * own invitation id, so a running action marks that entry as busy and leaves the others usable.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { formatMoment } from '@/base/dates';
import { useTaskOf } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { SectionLabel } from '@/ui/SectionLabel';
import { Text } from '@/ui/Text';
import { type Colors, spacing } from '@/ui/theme';
import { reissueInvitation, revokeInvitation } from '../../info/memberActions';
import { type Expiry, usualExpiry } from '../../invitations/expiry';
import type { GroupInvitation } from '../../records';
import { ExpiryPicker } from '../people/ExpiryPicker';
import { useGroup, useOpenGroup } from './groupContext';
import { Heading } from './Heading';
import { PersonEntry } from './PersonEntry';

/**
 * A status that isn't listed, such as 'expired' or 'cancelled', gets the muted color from the
 * fallback in InvitationEntry.
 */
const colorOf: Record<string, keyof Colors> = {
  accepted: 'success',
  pending: 'warning',
  rejected: 'dangerText',
};

/**
 * Statuses that offer INVITE AGAIN. 'pending' must stay out, as it offers REVOKE and an entry
 * would then show both buttons; 'accepted' offers neither.
 */
const canBeRepeated = ['rejected', 'expired', 'cancelled'];

/** All invitations there ever were, for managers. */
export function Invitations() {
  const invitations = useGroup((state) => state.groupInvitations);
  // Held by the card, not by the entries, so one choice applies to whichever invitation is
  // repeated next. The picker is hidden while the list is empty, since only a repeated invitation
  // uses the value here.
  const [expiry, setExpiry] = useState(usualExpiry);
  return (
    <Card style={styles.card}>
      <View style={styles.head}>
        <Heading title="Invitations" note="Pending, accepted, declined, expired and revoked" />
        <Text variant="label" color="softText">
          {invitations.length}
        </Text>
      </View>
      {invitations.length ? (
        <>
          <SectionLabel>NEW / REISSUED INVITATION EXPIRY</SectionLabel>
          <ExpiryPicker isShort value={expiry} onChange={setExpiry} />
        </>
      ) : (
        <Text variant="note" color="mutedText">
          No invitation history yet.
        </Text>
      )}
      {invitations.map((invitation) => (
        <InvitationEntry key={invitation.invitation_id} invitation={invitation} expiry={expiry} />
      ))}
    </Card>
  );
}

interface InvitationEntryProps {
  invitation: GroupInvitation;
  expiry: Expiry;
}

/**
 * Turns an invitation into a PersonEntry with at most one button. With status 'rejected', for
 * instance, the status is in the danger color and INVITE AGAIN appears; with 'accepted' it is in
 * the success color and there is no button.
 */
function InvitationEntry({ invitation, expiry }: InvitationEntryProps) {
  const group = useOpenGroup();
  const { isBusy } = useTaskOf(group.tasks, invitation.invitation_id);
  // A missing or empty status counts as pending, so such an invitation is shown in the warning
  // color and can be revoked.
  const status = invitation.invitation_status || 'pending';
  const name = invitation.invited_display_name || 'Orvanta User';
  return (
    <PersonEntry
      name={name}
      uid={invitation.invited_user_id}
      avatar={invitation.invited_photo_url}
      status={status}
      statusColor={colorOf[status] ?? 'mutedText'}
      note={invitation.expires_at && `Expires ${formatMoment(invitation.expires_at)}`}
    >
      {status === 'pending' && (
        <Button
          compact
          kind="danger"
          label="REVOKE"
          accessibilityLabel={`Revoke the invitation of ${name}`}
          busy={isBusy}
          onPress={() => void revokeInvitation(group, invitation)}
        />
      )}
      {canBeRepeated.includes(status) && (
        <Button
          compact
          kind="quiet"
          label="INVITE AGAIN"
          accessibilityLabel={`Invite ${name} again`}
          busy={isBusy}
          onPress={() => void reissueInvitation(group, invitation, expiry)}
        />
      )}
    </PersonEntry>
  );
}

const styles = StyleSheet.create({
  card: { gap: spacing.snug },
  head: { flexDirection: 'row', alignItems: 'center', gap: spacing.snug },
});
