/*
 * Searches the open chat while one types and steps through the matches. The typed text stays
 * local; after a pause `searchMessages` passes it to the chat, whose store then supplies the
 * query, the visible messages and their count. The arrows walk through those messages and have the
 * list show one.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { IconButton } from '@/ui/IconButton';
import { SearchField } from '@/ui/SearchField';
import { SpokenCount } from '@/ui/SpokenCount';
import { spacing, useColors } from '@/ui/theme';
import { searchMessages } from '../..';
import { useChat, useChatScreen } from '../chatContext';

/** Each search covers all messages, so wait for a pause in typing. */
const debounceTime = 150;

/** Shows only messages that contain the text, until the bar closes. */
export function SearchBar() {
  const colors = useColors();
  const { chat, showMessage } = useChatScreen();
  const [text, setText] = useState('');
  // Position among the matches, set back to 0 with each change of the text.
  const [searchIndex, setSearchIndex] = useState(0);
  const query = useChat((state) => state.searchQuery);
  const isSearching = query.trim() !== '';
  const count = useChat((state) => state.visibleMessages.length);

  useEffect(() => {
    // Each further letter clears the timer, so "cat" typed quickly is searched once.
    const timer = setTimeout(() => searchMessages(chat, text), debounceTime);
    return () => clearTimeout(timer);
  }, [chat, text]);
  // A separate effect, because its cleanup must run only on closing or on a change of chat. With
  // `text` among its dependencies it would clear the search at each letter.
  useEffect(() => () => searchMessages(chat, ''), [chat]);

  function jumpToSearchResult(step: number) {
    const hits = chat.store.getState().visibleMessages;
    if (!hits.length) return;
    // Adding the length keeps the sum from going negative: of 5 matches, one step back from 0
    // gives (0 - 1 + 5) % 5 = 4, and one step on from 4 gives 0.
    const next = (searchIndex + step + hits.length) % hits.length;
    setSearchIndex(next);
    showMessage(hits[next]?.id ?? '');
  }

  return (
    <View style={[styles.bar, { backgroundColor: colors.bar, borderBottomColor: colors.border }]}>
      <View style={styles.field}>
        <SearchField
          autoFocus
          value={text}
          onChangeText={(changed) => {
            setText(changed);
            setSearchIndex(0);
          }}
          placeholder="Search in conversation..."
        />
      </View>
      <SpokenCount query={query} count={count} />
      {isSearching && (
        <>
          <IconButton
            icon="chevron-up"
            label="Previous match"
            onPress={() => jumpToSearchResult(-1)}
          />
          <IconButton
            icon="chevron-down"
            label="Next match"
            onPress={() => jumpToSearchResult(1)}
          />
        </>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    paddingVertical: spacing.small,
    paddingHorizontal: spacing.small,
    borderBottomWidth: 1,
  },
  field: { flex: 1 },
});
