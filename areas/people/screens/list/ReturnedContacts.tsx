/*
 * Draws a card for each returned contact in the session, and nothing if there are none. A card's
 * buttons lead to `returnedActions`, which asks the user and then does the work. Whether a card
 * shows its buttons or the pending badge follows from the entry's own status together with the
 * session's outgoing requests.
 */
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { Badge } from '@/ui/Badge';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { Card } from '@/ui/Card';
import { SectionLabel } from '@/ui/SectionLabel';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import type { ReturningContact } from '../../storedKeys';
import type { ContactsSession } from '../contactsSession';
import { PersonLine } from '../PersonLine';
import { useContacts } from '../useContacts';
import { askToDeleteReturned, askToResync } from './returnedActions';

/** Former contacts with a new account, shown above the contacts. */
export function ReturnedContacts({ session }: { session: ContactsSession }) {
  const returned = useContacts(session, (state) => state.returned);
  // Stands after the hook, which has to run in every render, and keeps the section's label from
  // showing above nothing.
  if (!returned.length) return null;
  return (
    <View style={styles.section}>
      <SectionLabel>RETURNED TO ORVANTA</SectionLabel>
      {returned.map((entry) => (
        <ReturnedCard key={entry.historicalOvUserId} session={session} entry={entry} />
      ))}
    </View>
  );
}

/**
 * The badge needs both the status `resync_requested` and `isSent`. As long as the outgoing list
 * isn't ready, `isSent` is true, so a request that may still be pending isn't offered a second
 * time. Once the list is ready and has no row to `currentOvUserId`, the buttons come back although
 * the entry's status is unchanged.
 */
function ReturnedCard({ session, entry }: { session: ContactsSession; entry: ReturningContact }) {
  const { name, formerName, currentOvUserId, avatar, phone, status } = entry;
  // After a refusal the request can be sent again.
  const isSent = useStore(
    session.requests.outgoing.store,
    ({ rows, status }) => status !== 'ready' || rows.some(({ toUid }) => toUid === currentOvUserId),
  );
  // The warning about the number needs a former name that differs from the present one; with the
  // same name, or none, it is left out.
  return (
    <Card style={styles.card}>
      <PersonLine name={name} uid={currentOvUserId} avatar={avatar} phone={phone} />
      {formerName && formerName !== name && (
        <Text variant="note" color="warning">
          You knew this number as {formerName}. It may belong to somebody else now.
        </Text>
      )}
      <Text variant="note" color="softText">
        New Orvanta identity detected. Old chats and call history are preserved.
      </Text>
      {status === 'resync_requested' && isSent ? (
        <Badge tone="warning" label="RE-SYNC PENDING" />
      ) : (
        <ButtonRow>
          <Button
            kind="quiet"
            compact
            label="DELETE"
            onPress={() => askToDeleteReturned(session, entry)}
          />
          <Button compact label="RE-SYNC" onPress={() => askToResync(session, entry)} />
        </ButtonRow>
      )}
    </Card>
  );
}

const styles = StyleSheet.create({
  section: {
    gap: spacing.small,
    paddingHorizontal: spacing.gutter,
    paddingVertical: spacing.small,
  },
  card: { gap: spacing.snug },
});
