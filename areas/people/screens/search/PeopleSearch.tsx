import { FlashList } from '@shopify/flash-list';
import { StyleSheet, View } from 'react-native';

import { dragDismissal } from '@/ui/dragDismissal';
import { EmptyState } from '@/ui/EmptyState';
import { ErrorState } from '@/ui/ErrorState';
import { ListRow } from '@/ui/ListRow';
import { SearchField } from '@/ui/SearchField';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import type { FoundPerson } from '../../contacts/contactRecords';
import { PersonAvatar } from '../person/PersonAvatar';
import type { PeopleSearchResult } from './usePeopleSearch';

interface PeopleSearchProps {
  text: string;
  search: PeopleSearchResult;
  onType: (text: string) => void;
  onChoose: (person: FoundPerson) => void;
}

export function PeopleSearch({ text, search, onType, onChoose }: PeopleSearchProps) {
  const { people, isSearching, hasFailed, retry } = search;

  function renderEmpty() {
    if (isSearching || !text.trim()) {
      return <EmptyState icon="search" title="Start typing to search..." />;
    }
    if (hasFailed) {
      return (
        <ErrorState
          title="The search got no answer."
          note="Check your connection and try again."
          onRetry={retry}
        />
      );
    }
    return <EmptyState icon="person-outline" title={`No users found for "${text.trim()}"`} />;
  }

  return (
    <>
      <View style={styles.search}>
        <Text variant="note" color="mutedText">
          Search by name, username or phone number
        </Text>
        <SearchField
          autoFocus
          value={text}
          busy={isSearching}
          onChangeText={onType}
          placeholder="Type a name, username or phone..."
        />
      </View>
      {people.length ? (
        <FlashList
          data={people}
          keyExtractor={({ ovUserId }) => ovUserId}
          keyboardShouldPersistTaps="handled"
          keyboardDismissMode={dragDismissal}
          renderItem={({ item }) => (
            <ListRow
              title={item.name || 'Orvanta User'}
              note={item.phone}
              leading={
                <PersonAvatar name={item.name} uid={item.ovUserId} avatar={item.avatar} size={42} />
              }
              separator={item !== people[0]}
              chevron
              onPress={() => onChoose(item)}
            />
          )}
        />
      ) : (
        renderEmpty()
      )}
    </>
  );
}

const styles = StyleSheet.create({
  search: { gap: 10, paddingHorizontal: spacing.gutter, paddingBottom: spacing.small },
});
