/*
 * Shows who will get the request, takes an optional note and hands both to sendRequest. The note
 * lives in a draft and the progress in a task; sendRequest gets the task, the function that drops
 * the draft and the one that leaves the page, and decides when to call them.
 */
import { StyleSheet, View } from 'react-native';

import { useAppStore } from '@/store/appStore';
import { useDraft } from '@/store/useDraft';
import { useTask } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { Text } from '@/ui/Text';
import { TextField } from '@/ui/TextField';
import { spacing } from '@/ui/theme';
import type { FoundPerson } from '../../contacts/contactRecords';
import type { ContactsSession } from '../contactsSession';
import { Page } from '../Page';
import { PersonLine } from '../PersonLine';
import { sendRequest } from './sending';

/**
 * Both the limit of the field and the number that the counter shows, so the two can't drift apart.
 */
const maxNoteLength = 200;

interface RequestPageProps {
  /** The lists that a request changes, where they are open. */
  session?: ContactsSession;
  person: FoundPerson;
  onBack: () => void;
  onSent: () => void;
}

/** Asks a person to become a contact, again or for the first time. */
export function RequestPage({ session, person, onBack, onSent }: RequestPageProps) {
  // The key holds the person's id, so a note begun for one person doesn't turn up for another.
  // Only sendRequest drops it, after an ending: a failed or refused attempt keeps it.
  const [note, setNote, dropNote] = useDraft(`contact-request:${person.ovUserId}`, '');
  // An empty name falls back to "User" as well, which ?? would not do.
  const ownName = useAppStore((state) => state.user?.name) || 'User';
  const task = useTask('Unable to send your contact request. Please try again.', {
    alertTitle: 'Contact Request',
  });
  return (
    <Page title="Send Request" onBack={onBack}>
      <PersonLine
        name={person.name}
        uid={person.ovUserId}
        avatar={person.avatar}
        phone={person.phone}
        size={52}
      />
      <Card>
        <Text color="softText">{`"${ownName} wants to add you as a contact"`}</Text>
      </Card>
      <View style={styles.note}>
        <TextField
          label="PERSONAL NOTE (optional)"
          placeholder="Introduce yourself..."
          multiline
          maxLength={maxNoteLength}
          value={note}
          onChangeText={setNote}
        />
        <Text variant="caption" color="mutedText" style={styles.counter}>
          {note.length}/{maxNoteLength}
        </Text>
      </View>
      <Button
        label="SEND CONTACT REQUEST"
        busy={task.isBusy}
        onPress={() =>
          sendRequest({ session, task, onDone: dropNote, close: onSent }, person, note)
        }
      />
    </Page>
  );
}

const styles = StyleSheet.create({
  note: { gap: spacing.tiny },
  counter: { alignSelf: 'flex-end' },
});
