/*
 * Presents a group invitation to the person invited: the group's picture and name, who sent it,
 * the purpose, the proposed role and the expiry. It is display only and holds no state; whatever
 * the user can do about the invitation is passed in as children and stands at the bottom of the
 * card. Fields that may be empty either get a replacement text or drop out with their line.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { formatMoment } from '@/base/dates';
import { sharedPicture } from '@/server/storageDownloads';
import { Avatar } from '@/ui/Avatar';
import { Card } from '@/ui/Card';
import { SectionLabel } from '@/ui/SectionLabel';
import { Text } from '@/ui/Text';
import { radii, spacing, useColors } from '@/ui/theme';
import type { GroupInvitation } from '../../records';

interface InvitationCardProps {
  invitation: GroupInvitation;
  /**
   * Rendered last inside the card, so it shares the card's spacing with the sections above.
   */
  children: ReactNode;
}

export function InvitationCard({ invitation, children }: InvitationCardProps) {
  const colors = useColors();
  const { inviter_display_name, purpose, description, proposed_role, expires_at } = invitation;
  // The fallback also feeds the avatar, so picture and title agree when the invitation carries no
  // group name.
  const name = invitation.group_name || 'Orvanta Group';
  // The optional lines are wrapped in Boolean because && alone would yield the empty string
  // itself, and React Native accepts strings only inside a Text, not directly in a View. The
  // purpose falls back in two stages: an empty purpose with the description " Chess " shows
  // "Chess", while blanks alone end in the notice that no purpose was given.
  return (
    <Card style={styles.card}>
      <View style={styles.group}>
        <SectionLabel>GROUP INVITATION</SectionLabel>
        <Avatar
          name={name}
          seed={invitation.conversation_id}
          uri={sharedPicture(invitation.group_image_url)}
          size={86}
          behind="surface"
        />
        <Text variant="title" style={styles.centred}>
          {name}
        </Text>
        <Text color="softText" style={styles.centred}>
          You have been invited to join this group.
        </Text>
        {Boolean(inviter_display_name) && (
          <Text variant="label" style={styles.centred}>
            Invited by {inviter_display_name}
          </Text>
        )}
      </View>
      <View style={[styles.purpose, { backgroundColor: colors.raised }]}>
        <SectionLabel>GROUP PURPOSE</SectionLabel>
        <Text color="softText">
          {(purpose || description || '').trim() || 'No purpose has been provided for this group.'}
        </Text>
      </View>
      <View>
        {Boolean(proposed_role) && (
          <Text variant="note" color="mutedText">
            Role: {proposed_role}
          </Text>
        )}
        {Boolean(expires_at) && (
          <Text variant="note" color="mutedText">
            Invitation expires: {formatMoment(expires_at)}
          </Text>
        )}
      </View>
      {children}
    </Card>
  );
}

const styles = StyleSheet.create({
  card: { gap: spacing.medium },
  group: { alignItems: 'center', gap: spacing.small },
  centred: { textAlign: 'center' },
  purpose: { gap: spacing.tiny, padding: spacing.medium, borderRadius: radii.medium },
});
