/*
 * Draws the title row above the contact lists, with a button that hands control back through
 * `onAdd`. The wording depends on where it is shown: as a section it has a smaller title and a
 * fixed subtitle, otherwise the subtitle counts the session's contacts.
 */
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { Button } from '@/ui/Button';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import type { ContactsSession } from './contactsSession';

interface ContactsHeaderProps {
  session: ContactsSession;
  /** Shown inside the Chat tab, which has a header of its own. */
  isSection: boolean;
  onAdd: () => void;
}

export function ContactsHeader({ session, isSection, onAdd }: ContactsHeaderProps) {
  // The selector returns only the number of rows, so a change inside a row does not draw the
  // header again. It is read in both modes, since hooks must run on every render.
  const count = useStore(session.contacts.store, ({ rows }) => rows.length);
  return (
    <View style={styles.header}>
      <View style={styles.words}>
        <Text variant={isSection ? 'heading' : 'title'}>Contacts</Text>
        <Text variant="note" color="mutedText">
          {isSection ? 'Your Orvanta contacts' : `${count} contacts on your network`}
        </Text>
      </View>
      <Button
        kind="quiet"
        compact
        icon="person-add-outline"
        label={isSection ? 'ADD CONTACT' : 'ADD'}
        onPress={onAdd}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  header: {
    flexDirection: 'row',
    // With large fonts the button takes a line of its own.
    flexWrap: 'wrap',
    alignItems: 'center',
    gap: spacing.small,
    paddingHorizontal: spacing.gutter,
    paddingTop: spacing.medium,
    paddingBottom: 14,
  },
  words: { flexGrow: 1, flexShrink: 1 },
});
