/*
 * Draws the two kinds of card for pending requests: an incoming one with the sender and the answer
 * buttons, and an outgoing one with the recipient and a badge. The cards keep no state and send
 * nothing. The incoming one hands its request back through the callbacks and learns from its
 * caller whether an answer is under way.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { Badge } from '@/ui/Badge';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { Card } from '@/ui/Card';
import { SectionLabel } from '@/ui/SectionLabel';
import { Text } from '@/ui/Text';
import { radii, spacing, useColors } from '@/ui/theme';
import type { ContactRequest } from '../../contacts/requests/contactRequests';
import { PersonLine } from '../PersonLine';

interface IncomingCardProps {
  request: ContactRequest;
  /**
   * Doesn't tell which answer is being sent, so the card looks the same for both.
   */
  isAnswering: boolean;
  onAccept: (request: ContactRequest) => void;
  onDecline: (request: ContactRequest) => void;
  /** Above the buttons: what else is known of the person. */
  children?: ReactNode;
}

/**
 * Looked up by `requestType` and put right after the sender's name, so each text has to continue a
 * sentence. A new type needs its own entry here.
 */
const requestTexts = {
  contact_request: 'wants to add you as a contact.',
  resync_request:
    'wants to reconnect with you on Orvanta. You previously had a contact relationship before the account was recreated.',
};

export function IncomingCard({
  request,
  isAnswering,
  onAccept,
  onDecline,
  children,
}: IncomingCardProps) {
  const colors = useColors();
  const { fromName, fromUid, fromAvatar, fromPhone, note, requestType } = request;
  // While an answer is under way, DECLINE is disabled and ACCEPT shows as busy, even if DECLINE
  // was the one pressed. An empty note leaves out its whole box, label included.
  return (
    <Card style={styles.card}>
      <PersonLine name={fromName} uid={fromUid} avatar={fromAvatar} phone={fromPhone} />
      <Text color="softText">
        {fromName} {requestTexts[requestType]}
      </Text>
      {note !== '' && (
        <View style={[styles.note, { backgroundColor: colors.raised }]}>
          <SectionLabel>PERSONAL REQUEST NOTE</SectionLabel>
          <Text selectable variant="note">
            {note}
          </Text>
        </View>
      )}
      {children}
      <ButtonRow>
        <Button
          kind="quiet"
          compact
          label="DECLINE"
          disabled={isAnswering}
          onPress={() => onDecline(request)}
        />
        <Button compact label="ACCEPT" busy={isAnswering} onPress={() => onAccept(request)} />
      </ButtonRow>
    </Card>
  );
}

/**
 * The owner is the sender here, so the card shows the `to` fields, where `IncomingCard` shows the
 * `from` fields. A note appears in quotation marks, as the user's own words; an empty one would
 * leave bare marks and is left out.
 */
export function PendingCard({ request }: { request: ContactRequest }) {
  const { toName, toUid, toAvatar, toPhone, note } = request;
  return (
    <Card style={styles.card}>
      <PersonLine name={toName} uid={toUid} avatar={toAvatar} phone={toPhone}>
        <Badge tone="warning" label="PENDING" />
      </PersonLine>
      {note !== '' && (
        <Text selectable variant="note" color="softText">
          {`"${note}"`}
        </Text>
      )}
    </Card>
  );
}

const styles = StyleSheet.create({
  card: { gap: 14 },
  note: {
    gap: 2,
    paddingTop: 10,
    paddingHorizontal: 14,
    paddingBottom: spacing.snug,
    borderRadius: radii.medium,
  },
});
