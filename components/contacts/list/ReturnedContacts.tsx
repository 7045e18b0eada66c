/*
 * Lists the people who came back under a new account, each on a card that offers to delete the old
 * entry or to sync it again. The entries come from the contacts session, and the buttons pass the
 * session and the entry on to the actions. The cards keep no state of their own, so they change
 * when the session's entries do.
 */
import { StyleSheet, View } from 'react-native';

import type { ReturningContact } from '@/lib/contacts/localContacts';
import { PersonAvatar } from '../../people/PersonAvatar';
import { Badge } from '../../ui/Badge';
import { Button } from '../../ui/Button';
import { ButtonRow } from '../../ui/ButtonRow';
import { Card } from '../../ui/Card';
import { SectionLabel } from '../../ui/SectionLabel';
import { Text } from '../../ui/Text';
import { spacing } from '../../ui/theme';
import type { ContactsSession } from '../contactsSession';
import { askToDeleteReturned, askToResync } from './returnedActions';
import { useContacts } from '../useContacts';

/** People who are back under a new account, above the contacts. */
export function ReturnedContacts({ session }: { session: ContactsSession }) {
  const returned = useContacts(session, (state) => state.returned);
  // Without anybody to show, the label and the section's padding go too, so no gap is left above
  // the contacts.
  if (!returned.length) return null;
  return (
    <View style={styles.section}>
      <SectionLabel>Returned to Orvanta</SectionLabel>
      {returned.map((entry) => (
        <ReturnedCard key={entry.historicalOvUserId} session={session} entry={entry} />
      ))}
    </View>
  );
}

/**
 * The status decides between two looks. Once a re-sync is requested, the badge appears and both
 * buttons go, so nobody can ask a second time from here. The avatar goes by the current account,
 * while the list tells its cards apart by the historical one.
 */
function ReturnedCard({ session, entry }: { session: ContactsSession; entry: ReturningContact }) {
  return (
    <Card style={styles.card}>
      <View style={styles.person}>
        <PersonAvatar name={entry.name} uid={entry.currentOvUserId} avatar={entry.avatar} />
        <View style={styles.words}>
          <Text variant="strong" numberOfLines={1}>
            {entry.name}
          </Text>
          {entry.phone !== '' && (
            <Text variant="note" color="mutedText">
              {entry.phone}
            </Text>
          )}
        </View>
        {entry.status === 'resync_requested' && <Badge tone="warning" label="RE-SYNC PENDING" />}
      </View>
      <Text variant="note" color="softText">
        New Orvanta identity detected. Old chats and call history are preserved.
      </Text>
      {entry.status !== 'resync_requested' && (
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

/**
 * The words take all the width that is left, which pushes the badge to the card's edge.
 */
const styles = StyleSheet.create({
  section: {
    gap: spacing.small,
    paddingHorizontal: spacing.gutter,
    paddingVertical: spacing.small,
  },
  card: { gap: spacing.snug },
  person: { flexDirection: 'row', alignItems: 'center', gap: spacing.snug },
  words: { flex: 1 },
});
