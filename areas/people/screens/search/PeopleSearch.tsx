/*
 * Draws the search field and, below it, either a prompt or the list of people found. Text and
 * search both come from the caller: typing goes out through onType, a chosen row through onChoose,
 * and the component keeps no state of its own. It compares the typed text with the text the search
 * was made for, which tells it whether the rows still belong to an earlier search.
 */
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { groupNumber } from '@/base/phoneCountries';
import { EmptyState } from '@/ui/EmptyState';
import { ListRow } from '@/ui/ListRow';
import { LoadedList } from '@/ui/LoadedList';
import { SearchField } from '@/ui/SearchField';
import { SpokenCount } from '@/ui/SpokenCount';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import type { FoundPerson } from '../../contacts/contactRecords';
import { PersonAvatar } from '../person/PersonAvatar';
import type { PeopleSearch as PeopleSearchState } from './usePeopleSearch';

interface PeopleSearchProps {
  text: string;
  search: PeopleSearchState;
  onType: (text: string) => void;
  onChoose: (person: FoundPerson) => void;
}

export function PeopleSearch({ text, search, onType, onChoose }: PeopleSearchProps) {
  const { people } = search;
  const { rows, status } = useStore(people.store);
  // Trimmed because usePeopleSearch trims as well: with a trailing space, the comparison with
  // search.text below would never match and the field would stay busy.
  const asked = text.trim();
  // The search follows the typing with a delay, so a differing text already counts as searching.
  // With "ann" typed and search.text still "an", this is true although nothing is loading yet.
  const isSearching = asked !== '' && (asked !== search.text || status === 'loading');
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
        {!isSearching && <SpokenCount query={text} count={rows.length} />}
      </View>
      {!asked || (isSearching && !rows.length) ? (
        <EmptyState icon="search" title="Start typing to search..." />
      ) : (
        <LoadedList
          list={people}
          empty={{
            icon: 'person-outline',
            title: `No users found for "${asked}"`,
            note: noteOn(asked),
          }}
        >
          {(person, index) => (
            <ListRow
              title={person.name || 'Orvanta User'}
              note={groupNumber(person.phone)}
              leading={
                <PersonAvatar
                  name={person.name}
                  uid={person.ovUserId}
                  avatar={person.avatar}
                  size={42}
                />
              }
              separator={index > 0}
              chevron
              onPress={() => onChoose(person)}
            />
          )}
        </LoadedList>
      )}
    </>
  );
}

/** Without its first digits, or the country's, no number is shorter. */
const wholeNumber = /^[+()]*(\d[\s().-]*){10,}$/;

function noteOn(asked: string): string | undefined {
  // The order decides: "020 7946 0000" has eleven digits and passes this test, but its "020" would
  // pass the next one too. A part such as "7946" reaches only the second.
  if (wholeNumber.test(asked)) return 'Nobody on Orvanta has this number yet.';
  return /\d{3}/.test(asked) ? 'People are found by their whole phone number.' : undefined;
}

const styles = StyleSheet.create({
  search: { gap: 10, paddingHorizontal: spacing.gutter, paddingBottom: spacing.small },
});
