import { useIsFocused } from 'expo-router';
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';

import { CallsScreen } from '@/areas/calls/screens/CallsScreen';
import { MessagesScreen } from '@/areas/conversations/screens/MessagesScreen';
import { CALLS_ENABLED } from '@/config/calls';
import { type Inbox, inbox } from '@/navigation/inbox';
import { useAddress } from '@/navigation/useAddress';
import { useInbox } from '@/navigation/useInbox';
import { IconButton } from '@/ui/IconButton';
import { IsShown } from '@/ui/IsShown';
import { Screen } from '@/ui/Screen';
import { ScreenHeader } from '@/ui/ScreenHeader';
import { ContactsWithSections } from './ContactsWithSections';
import { type MenuEntry, MoreMenu } from './MoreMenu';
import { type Section, SectionBar } from './SectionBar';

/** Messages, calls and contacts. Hidden sections keep their state. */
export function CommsScreen() {
  const [section, setSection] = useSection();
  const [isMenuOpen, setMenuOpen] = useState(false);
  const [isChatShown, setChatShown] = useState(false);

  /** The section handles the request once it is visible. */
  const ask = (asked: Section, request: Partial<Inbox>) => () => {
    inbox.leave(request);
    setSection(asked);
  };
  const menu: MenuEntry[] = [
    {
      label: 'Show archived',
      icon: 'archive-outline',
      onPress: ask('messages', { pendingShowArchived: true }),
    },
    {
      label: 'New group',
      icon: 'people-circle-outline',
      onPress: ask('messages', { pendingNewGroup: true }),
    },
    {
      label: 'Add contact',
      icon: 'person-add-outline',
      onPress: ask('contacts', { pendingAddContact: true }),
    },
  ];

  const header = !(isChatShown && section === 'messages') && (
    <>
      <ScreenHeader title="Chat">
        <IconButton
          icon="search"
          label="Search Chat"
          onPress={ask(section, { pendingSearch: true })}
        />
        <IconButton
          icon="ellipsis-vertical"
          label="More Chat options"
          onPress={() => setMenuOpen(true)}
        />
      </ScreenHeader>
      <SectionBar selected={section} onSelect={setSection} />
    </>
  );

  return (
    <Screen aboveTabs scrolls={false} hasEdge={false} header={header}>
      <SectionView isOpen={section === 'messages'}>
        <MessagesScreen embedded hideHeader onChatShown={setChatShown} />
      </SectionView>
      {CALLS_ENABLED && (
        <SectionView isOpen={section === 'calls'}>
          <CallsScreen embedded hideHeader />
        </SectionView>
      )}
      <SectionView isOpen={section === 'contacts'}>
        <ContactsWithSections embedded hideHeader />
      </SectionView>
      <MoreMenu isOpen={isMenuOpen} onClose={() => setMenuOpen(false)} entries={menu} />
    </Screen>
  );
}

/** A request that is waiting for the list of conversations. */
const chatRequest = () =>
  inbox.look('pendingMessagePerson') ??
  inbox.look('pendingMessageConvId') ??
  inbox.look('pendingMessageContactUid') ??
  inbox.look('pendingSharedChatPayload');

/** The visible section, chosen by the person or by a request in the inbox. */
function useSection() {
  const [section, setSection] = useState<Section>('messages');
  const isFocused = useIsFocused();
  useInbox('pendingOpenContacts', () => setSection('contacts'));
  useAddress(['section', 'callView'], (asked) => {
    if (asked.section === 'calls') setSection('calls');
  });

  // Each request switches only once: if its chat isn't listed yet, the person can still leave.
  const followed = useRef(chatRequest());
  useEffect(() => {
    if (!isFocused) return undefined;
    const follow = () => {
      const request = chatRequest();
      if (request === followed.current) return;
      followed.current = request;
      if (request) setSection('messages');
    };
    follow();
    return inbox.onChange(follow);
  }, [isFocused]);

  return [section, setSection] as const;
}

/** A section begins when it is first opened. Hidden later, it keeps its list, open chat or call. */
function SectionView({ isOpen, children }: { isOpen: boolean; children: ReactNode }) {
  const isFocused = useIsFocused();
  const [hasBegun, setHasBegun] = useState(isOpen);
  if (isOpen && !hasBegun) setHasBegun(true);
  if (!hasBegun) return null;
  return (
    <View
      aria-hidden={!isOpen}
      style={isOpen ? styles.open : [StyleSheet.absoluteFill, styles.hidden]}
    >
      <IsShown value={isOpen && isFocused}>{children}</IsShown>
    </View>
  );
}

const styles = StyleSheet.create({
  open: { flex: 1 },
  // Keeps its size, as a list without one draws all its rows. Phones ignore `visibility`, which in
  // browsers also keeps the focus out.
  hidden: { opacity: 0, pointerEvents: 'none', visibility: 'hidden' } as ViewStyle,
});
