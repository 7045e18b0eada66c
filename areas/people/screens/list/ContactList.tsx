/*
 * Shows the contacts that fit the search text, below a search field and the cards of returned
 * contacts. The search text is kept in the session: typing goes out through `session.search`,
 * comes back as `text` and filters the rows. Which rows are in view goes to them through a small
 * store of list places instead of a prop, so scrolling needn't redraw the whole list.
 */
import { type Ref, useMemo, useState } from 'react';
import { StyleSheet, type TextInput, View } from 'react-native';
import { useStore } from 'zustand';
import { createStore } from 'zustand/vanilla';

import { dragDismissal } from '@/ui/dragDismissal';
import { ListStatus } from '@/ui/ListStatus';
import { SearchField } from '@/ui/SearchField';
import { SteadyList } from '@/ui/SteadyList';
import { spacing } from '@/ui/theme';
import { useFromTop } from '@/ui/useFromTop';
import { fitsPerson } from '../../contacts/fitsPerson';
import type { LocalContact } from '../../contacts/localContacts';
import type { ContactsSession } from '../contactsSession';
import { useContacts } from '../useContacts';
import { ContactRow } from './ContactRow';
import { ReturnedContacts } from './ReturnedContacts';

interface ContactListProps {
  session: ContactsSession;
  searchRef: Ref<TextInput>;
}

export function ContactList({ session, searchRef }: ContactListProps) {
  const text = useContacts(session, (state) => state.searchText);
  const contacts = useStore(session.contacts.store, ({ rows }) => rows);
  const endedById = useContacts(session, (state) => state.endedById);
  // Filters again only when the contacts or the text change, not when another part of the state
  // redraws the list.
  const found = useMemo(
    () => contacts.filter((contact) => fitsPerson(contact, text)),
    [contacts, text],
  );
  // The initialiser runs once, so the same store is handed to the rows in each render and the
  // memoised rows aren't redrawn on its account.
  const [inView] = useState(() => createStore<ReadonlySet<number>>(() => new Set()));
  const list = useFromTop<LocalContact>(text);
  // Only whether there are returned contacts matters here; `ReturnedContacts` reads the entries
  // itself.
  const hasReturned = useContacts(session, (state) => state.returned.length > 0);

  // Serves in two places: inside the list, below the returned contacts, or alone in its stead.
  const nobody = (
    <ListStatus
      list={session.contacts}
      shown={found.length}
      empty={
        text
          ? { icon: 'search', title: `No contacts match “${text}”` }
          : { icon: 'people-outline', title: 'No contacts yet', note: 'Tap ADD to find people' }
      }
    />
  );
  // The list is needed even with no contact found, as long as somebody has returned, because those
  // cards are its header. With one returned contact and a search that fits nobody, the card stays
  // and the “No contacts match” note stands below it.
  return (
    <>
      <View style={styles.search}>
        <SearchField
          ref={searchRef}
          value={text}
          onChangeText={session.search}
          placeholder="Search contacts..."
        />
      </View>
      {found.length || hasReturned ? (
        <SteadyList
          ref={list}
          data={found}
          keyExtractor={({ ovUserId, phone, name }) => ovUserId || phone || name}
          keyboardShouldPersistTaps="handled"
          keyboardDismissMode={dragDismissal}
          renderItem={({ item, index }) => (
            <ContactRow
              contact={item}
              ended={endedById.get(item.ovUserId)}
              separator={item !== found[0]}
              place={index}
              inView={inView}
              onPress={session.openContact}
            />
          )}
          // By their places: a search may put others there, of whom nobody is told here.
          onViewableItemsChanged={({ viewableItems }) =>
            inView.setState(new Set(viewableItems.map(({ index }) => index ?? 0)), true)
          }
          ListHeaderComponent={<ReturnedContacts session={session} />}
          ListEmptyComponent={nobody}
          contentContainerStyle={styles.list}
        />
      ) : (
        nobody
      )}
    </>
  );
}

const styles = StyleSheet.create({
  search: { paddingHorizontal: spacing.gutter, paddingTop: 14, paddingBottom: 6 },
  list: { paddingBottom: spacing.large },
});
