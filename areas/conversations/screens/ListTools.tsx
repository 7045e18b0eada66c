/*
 * Shows the controls above the rows and writes what is entered into the session. The component
 * keeps no copy of the text or the filter: a press or a keystroke sets the session, and
 * `useMessages` brings the new value back. One search field serves both modes, while the part
 * above it changes between filter chips and the heading for choosing a contact.
 */
import type { Ref } from 'react';
import { StyleSheet, type TextInput, View } from 'react-native';

import { useBack } from '@/navigation/useBack';
import { Chip } from '@/ui/Chip';
import { IconButton } from '@/ui/IconButton';
import { SearchField } from '@/ui/SearchField';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import type { RowFilter } from '../visibleRows';
import type { MessagesSession } from './messagesSession';
import { useMessages } from './useMessages';

/**
 * The chips appear in this order, and exactly one is selected, since the session holds a single
 * filter.
 */
const filters: { filter: RowFilter; label: string }[] = [
  { filter: 'all', label: 'All' },
  { filter: 'unread', label: 'Unread' },
  { filter: 'groups', label: 'Groups' },
];

interface ListToolsProps {
  session: MessagesSession;
  /** The header above already shows the state, such as "Share to…". */
  hasHeader: boolean;
  /**
   * Belongs to the screen, which focuses the field when a search is requested from elsewhere.
   */
  searchRef: Ref<TextInput>;
}

/** The filters and the search field above the rows. */
export function ListTools({ session, hasHeader, searchRef }: ListToolsProps) {
  const isChoosing = useMessages(session, (state) => state.isChoosing);
  // The same text stays in the field's value whichever part is shown above it.
  const text = useMessages(session, (state) => state.text);
  return (
    <View style={styles.tools}>
      {isChoosing ? (
        <Choosing session={session} hasHeader={hasHeader} />
      ) : (
        <Filters session={session} hasHeader={hasHeader} />
      )}
      <SearchField
        ref={searchRef}
        value={text}
        onChangeText={(changed) => session.set({ text: changed })}
        placeholder={isChoosing ? 'Search contacts...' : 'Search messages...'}
      />
    </View>
  );
}

type PartProps = Omit<ListToolsProps, 'searchRef'>;

function Filters({ session, hasHeader }: PartProps) {
  const selected = useMessages(session, (state) => state.filter);
  // Independent of the filter: archived conversations can be shown together with any of the three
  // chips. The extra chip is left out under a header, which has its own button for this.
  const showsArchived = useMessages(session, (state) => state.showsArchived);
  return (
    <View style={styles.chips}>
      {filters.map(({ filter, label }) => (
        <Chip
          key={filter}
          label={label}
          selected={filter === selected}
          onPress={() => session.set({ filter })}
        />
      ))}
      {showsArchived && !hasHeader && (
        <Chip selected label="Archived" onPress={() => session.set({ showsArchived: false })} />
      )}
    </View>
  );
}

/** Shown while a contact is being chosen. The cross or the back button leads back. */
function Choosing({ session, hasHeader }: PartProps) {
  // Only the title depends on this; leaving works the same way for sharing and for a new message.
  const isSharing = useMessages(session, (state) => state.shared !== null);
  const leave = () => session.setChoosing(false);
  // Must come before the return below: hooks have to run on each render, and the back button has
  // to work under a header too, where this part draws nothing.
  useBack(leave);
  if (hasHeader) return null;
  return (
    <View style={styles.choosing}>
      <Text variant="heading" style={styles.title}>
        {isSharing ? 'Share to…' : 'New message'}
      </Text>
      <IconButton icon="close" label="Show conversations" onPress={leave} />
    </View>
  );
}

const styles = StyleSheet.create({
  tools: {
    gap: 10,
    paddingTop: 14,
    paddingBottom: 6,
    paddingHorizontal: spacing.gutter,
  },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.small },
  choosing: { flexDirection: 'row', alignItems: 'center', marginVertical: -5 },
  title: { flex: 1 },
});
