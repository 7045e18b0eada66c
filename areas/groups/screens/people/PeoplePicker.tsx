/*
 * Offers a searchable list of contacts in which each row works as a checkbox. The search text is
 * the only state kept here; the choice lives with the caller, who gets an id through onToggle and
 * passes the new list back as chosen. Typing narrows the rows but leaves the choice alone, so
 * people who are chosen stay so while the search hides them.
 */
import { type ReactElement, useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { fitsPerson } from '@/areas/people/contacts/fitsPerson';
import type { LocalContact } from '@/areas/people/contacts/localContacts';
import { PersonAvatar } from '@/areas/people/screens/person/PersonAvatar';
import { groupNumber } from '@/base/phoneCountries';
import { dragDismissal } from '@/ui/dragDismissal';
import { EmptyState } from '@/ui/EmptyState';
import { Icon } from '@/ui/Icon';
import { ListRow } from '@/ui/ListRow';
import { LoadingState } from '@/ui/LoadingState';
import { SearchField } from '@/ui/SearchField';
import { SteadyList } from '@/ui/SteadyList';
import { spacing } from '@/ui/theme';
import { useFromTop } from '@/ui/useFromTop';

interface PeoplePickerProps {
  /** Null while they are loading. */
  people: readonly LocalContact[] | null;
  /**
   * Ids matched against ovUserId, in any order.
   */
  chosen: readonly string[];
  /**
   * Called for both choosing and removing; the caller decides which it is from its own list.
   */
  onToggle: (person: string) => void;
  disabled?: boolean;
  searchPlaceholder: string;
  emptyTitle: string;
  /** Scrolls with the people. */
  top?: ReactElement;
}

/** A list of contacts from which several can be chosen. */
export function PeoplePicker({
  people,
  chosen,
  onToggle,
  disabled = false,
  searchPlaceholder,
  emptyTitle,
  top,
}: PeoplePickerProps) {
  const [text, setText] = useState('');
  // A null people passes through as undefined, which keeps loading apart from an empty result: an
  // empty array is truthy, passes the check below and leads to the empty state.
  const found = useMemo(() => people?.filter((one) => fitsPerson(one, text)), [people, text]);
  const list = useFromTop<LocalContact>(text);
  // This return has to stay below the hooks, since React needs the same hooks on each render.
  // Until the contacts arrive, neither the search field nor top is shown.
  if (!found) return <LoadingState label="Loading contacts" />;
  // The search field stands outside the list and stays in view, while top scrolls away as its
  // header. A toggle changes chosen but leaves data the same array, so extraData carries what the
  // rows depend on besides their item. The separator is left out for the first person found, which
  // can be a different one after each search.
  return (
    <View style={styles.fill}>
      <View style={styles.search}>
        <SearchField value={text} onChangeText={setText} placeholder={searchPlaceholder} />
      </View>
      <SteadyList
        ref={list}
        data={found}
        extraData={[chosen, disabled]}
        keyExtractor={({ ovUserId }) => ovUserId}
        keyboardShouldPersistTaps="handled"
        keyboardDismissMode={dragDismissal}
        renderItem={({ item }) => (
          <PersonChoice
            person={item}
            isChosen={chosen.includes(item.ovUserId)}
            separator={item !== found[0]}
            disabled={disabled}
            onToggle={onToggle}
          />
        )}
        ListHeaderComponent={top}
        ListEmptyComponent={<EmptyState icon="people-outline" title={emptyTitle} />}
        contentContainerStyle={styles.list}
      />
    </View>
  );
}

interface PersonChoiceProps {
  person: LocalContact;
  isChosen: boolean;
  /**
   * Whether a line divides this row from the one before it.
   */
  separator: boolean;
  disabled: boolean;
  onToggle: (person: string) => void;
}

/**
 * Holds no state of its own: the icon and aria-checked both come from isChosen, so what is seen
 * and what is announced cannot differ.
 */
const PersonChoice = ({ person, isChosen, separator, disabled, onToggle }: PersonChoiceProps) => (
  <ListRow
    title={person.name}
    note={groupNumber(person.phone)}
    separator={separator}
    disabled={disabled}
    accessibilityRole="checkbox"
    aria-checked={isChosen}
    leading={<PersonAvatar name={person.name} uid={person.ovUserId} avatar={person.avatar} />}
    trailing={
      <Icon
        name={isChosen ? 'checkmark-circle' : 'add-circle-outline'}
        color={isChosen ? 'accent' : 'mutedText'}
      />
    }
    onPress={() => onToggle(person.ovUserId)}
  />
);

const styles = StyleSheet.create({
  fill: { flex: 1 },
  search: { paddingHorizontal: spacing.gutter, paddingBottom: 6 },
  list: { paddingBottom: spacing.large },
});
