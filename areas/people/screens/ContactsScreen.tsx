/*
 * Draws the contacts of the signed-in account, with tabs for contacts, incoming requests and
 * outgoing ones. A single session, made once per account, holds the selected tab, the opened
 * contact and the lists. Effects tie it to the screen: they follow its data while mounted, poll
 * requests while seen and load again on focus. Addresses and inbox entries from elsewhere steer
 * the same session, and what is drawn follows from its state. Only whether the add page is open is
 * kept here.
 */
import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useRef, useState } from 'react';
import { StyleSheet, type TextInput, View } from 'react-native';
import { useStore } from 'zustand';

import { useAddress } from '@/navigation/useAddress';
import { useInbox } from '@/navigation/useInbox';
import { useOnlineAccess } from '@/server/access';
import { useAppStore } from '@/store/appStore';
import { useIsSeen } from '@/ui/IsShown';
import { Screen } from '@/ui/Screen';
import { Segments } from '@/ui/Segments';
import { spacing } from '@/ui/theme';
import { ContactsHeader } from './ContactsHeader';
import { type ContactsSession, type ContactsTab, createContactsSession } from './contactsSession';
import { ContactPage } from './detail/ContactPage';
import type { ContactSections } from './detail/contactSections';
import { ContactList } from './list/ContactList';
import { RequestList } from './requests/RequestList';
import { AddContactPage } from './search/AddContactPage';
import { useContacts } from './useContacts';

interface ContactsScreenProps {
  sections: ContactSections;
  /** Set by the Chat tab; the route passes neither of these. */
  embedded?: boolean;
  hideHeader?: boolean;
}

export function ContactsScreen(props: ContactsScreenProps) {
  const owner = useAppStore((state) => state.user?.ovUserId ?? '');
  // The key remounts the screen for another account.
  return <OwnContacts key={owner} owner={owner} {...props} />;
}

function OwnContacts({ owner, ...props }: ContactsScreenProps & { owner: string }) {
  // The initializer runs on the first render only, so a later change of `owner` would not reach
  // the session. The key set by the parent covers that case.
  const [session] = useState(() => createContactsSession(owner));
  const [isAdding, setAdding] = useState(false);
  const searchRef = useRef<TextInput>(null);
  const tab = useContacts(session, (state) => state.tab);
  const openedContact = useContacts(session, (state) => state.openedContact);
  const isOnline = useOnlineAccess();

  const isSeen = useIsSeen();

  // `follow` returns its own cleanup: when `isOnline` changes, the old subscriptions end before
  // the new ones start. Pushes are followed only when online.
  useEffect(() => session.follow(isOnline), [session, isOnline]);
  useEffect(
    () => (isSeen ? session.requests.poll(session.readMarks) : undefined),
    // The lists load again with each new access.
    [session, isSeen, isOnline],
  );
  // The stable callback keeps this from loading on every render. It loads on each focus, and again
  // if `isOnline` changes while the screen is focused.
  useFocusEffect(
    useCallback(() => {
      void session.load(isOnline);
    }, [session, isOnline]),
  );
  // Any tab other than 'incoming' leads to the contacts list. The add page closes first, as it
  // would otherwise stay open over the list.
  useAddress(['tab'], (asked) => {
    setAdding(false);
    session.showList(asked.tab === 'incoming' ? 'incoming' : 'contacts');
  });
  useInbox('pendingAddContact', () => setAdding(true));
  useInbox('pendingContact', (ovUserId) => {
    setAdding(false);
    session.openOnceListed(ovUserId);
  });
  // The search field belongs to the contacts list, which is mounted only on its tab. Focusing
  // waits a frame so that the list can appear first, and does nothing if the field is still
  // absent.
  useInbox('pendingSearch', () => {
    session.showTab('contacts');
    requestAnimationFrame(() => searchRef.current?.focus());
  });

  const content = (
    <>
      <ContactsHeader
        session={session}
        isSection={props.hideHeader ?? false}
        onAdd={() => setAdding(true)}
      />
      <Tabs session={session} />
      <View style={styles.list}>
        {tab === 'contacts' && <ContactList session={session} searchRef={searchRef} />}
        {tab === 'incoming' && (
          <RequestList session={session} direction="incoming" sections={props.sections} />
        )}
        {tab === 'pending' && (
          <RequestList session={session} direction="outgoing" sections={props.sections} />
        )}
      </View>
      {openedContact && (
        <ContactPage session={session} contact={openedContact} sections={props.sections} />
      )}
      {isAdding && <AddContactPage session={session} onClose={() => setAdding(false)} />}
    </>
  );
  if (props.embedded) return content;
  return (
    <Screen aboveTabs scrolls={false}>
      {content}
    </Screen>
  );
}

/**
 * The counts are subscribed to here and not in `OwnContacts`, so a new count draws only the tabs
 * again.
 */
function Tabs({ session }: { session: ContactsSession }) {
  const tab = useContacts(session, (state) => state.tab);
  const contacts = useStore(session.contacts.store, ({ rows }) => rows.length);
  const incoming = useStore(session.requests.incoming.store, ({ rows }) => rows.length);
  const pending = useStore(session.requests.outgoing.store, ({ rows }) => rows.length);
  return (
    <View style={styles.tabs}>
      <Segments<ContactsTab>
        selected={tab}
        onSelect={session.showTab}
        segments={[
          { value: 'contacts', label: 'Contacts', count: contacts },
          { value: 'incoming', label: 'Incoming', count: incoming, isNew: true },
          { value: 'pending', label: 'Pending', count: pending },
        ]}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  tabs: { paddingHorizontal: spacing.gutter },
  list: { flex: 1 },
});
