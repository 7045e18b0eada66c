import { useFocusEffect, useIsFocused, useLocalSearchParams } from 'expo-router';
import { type ReactNode, useCallback, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { CallsScreen } from '@/areas/calls/screens/CallsScreen';
import { MessagesScreen } from '@/areas/conversations/screens/MessagesScreen';
import type { LocalContact } from '@/areas/people/contacts/localContacts';
import { ContactsScreen } from '@/areas/people/screens/ContactsScreen';
import { CALLS_ENABLED } from '@/config/features';
import { handOff } from '@/navigation/handOff';
import { IsShown } from '@/navigation/IsShown';
import { useSignals } from '@/navigation/useSignals';
import { IconButton } from '@/ui/IconButton';
import { Screen } from '@/ui/Screen';
import { ScreenHeader } from '@/ui/ScreenHeader';
import { type MenuEntry, MoreMenu } from './MoreMenu';
import { type Section, SectionBar } from './SectionBar';

/** A contact on the way from one section to another, which takes it up once. */
interface HandedContact {
  contact: LocalContact;
  isVideo?: boolean;
}

/** Messages, calls and contacts in one place. Each keeps its state while another one shows. */
export function CommsScreen() {
  const [section, setSection] = useSection();
  const [isMenuOpen, setMenuOpen] = useState(false);
  const [isChatShown, setChatShown] = useState(false);
  const [toMessage, setToMessage] = useState<HandedContact | null>(null);
  const [toCall, setToCall] = useState<HandedContact | null>(null);
  const [signals, raise] = useSignals();

  function message(contact: LocalContact) {
    setToMessage({ contact });
    setSection('messages');
  }

  function call(contact: LocalContact, isVideo = false) {
    setToCall({ contact, isVideo });
    setSection('calls');
  }

  const menu: MenuEntry[] = [
    {
      label: 'Show archived',
      icon: 'archive-outline',
      onPress: () => {
        setSection('messages');
        raise('archived');
      },
    },
    {
      label: 'New group',
      icon: 'people-circle-outline',
      onPress: () => {
        setSection('messages');
        raise('newGroup');
      },
    },
    {
      label: 'Add contact',
      icon: 'person-add-outline',
      onPress: () => {
        setSection('contacts');
        raise('addContact');
      },
    },
  ];

  const header = !(isChatShown && section === 'messages') && (
    <>
      <ScreenHeader title="Chat">
        <IconButton icon="search" label="Search Chat" onPress={() => raise(section)} />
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
    <Screen aboveTabs scrolls={false} header={header}>
      <Place isOpen={section === 'messages'}>
        <MessagesScreen
          embedded
          hideHeader
          initialContact={toMessage?.contact ?? null}
          onInitialContactConsumed={() => setToMessage(null)}
          onChatShown={setChatShown}
          focusSearchSignal={signals.messages}
          openArchivedSignal={signals.archived}
          openGroupSignal={signals.newGroup}
        />
      </Place>
      {CALLS_ENABLED && (
        <Place isOpen={section === 'calls'}>
          <CallsScreen
            embedded
            hideHeader
            initialContact={toCall?.contact ?? null}
            initialVideo={toCall?.isVideo ?? false}
            onInitialCallConsumed={() => setToCall(null)}
            focusSearchSignal={signals.calls}
            onOpenMessage={message}
          />
        </Place>
      )}
      <Place isOpen={section === 'contacts'}>
        <ContactsScreen
          embedded
          hideHeader
          focusSearchSignal={signals.contacts}
          openAddSignal={signals.addContact}
          onMessage={message}
          onCall={call}
        />
      </Place>
      <MoreMenu isOpen={isMenuOpen} onClose={() => setMenuOpen(false)} entries={menu} />
    </Screen>
  );
}

type RouteWishes = Partial<
  Record<'section' | 'callView' | 'conversationId' | 'chatId' | 'contactUid' | 'share', string>
>;

/** The section that shows: chosen here, by the route, or by whoever sent the person here. */
function useSection() {
  const { section: askedFor, callView, ...chat } = useLocalSearchParams() as RouteWishes;
  const [section, setSection] = useState<Section>('messages');

  // Each hand-over of a call brings another callView, so that the same wish counts again.
  const calls = askedFor === 'calls' ? `calls ${callView}` : '';
  // The list opens what these name, and then makes the route forget them.
  const messages = chat.conversationId || chat.chatId || chat.contactUid || chat.share || '';
  const [followed, setFollowed] = useState({ calls: '', messages: '' });
  if (calls !== followed.calls || messages !== followed.messages) {
    setFollowed({ calls, messages });
    if (messages && messages !== followed.messages) setSection('messages');
    else if (calls && calls !== followed.calls) setSection('calls');
  }

  useFocusEffect(
    useCallback(() => {
      if (!handOff.pendingOpenContacts) return;
      handOff.pendingOpenContacts = false;
      setSection('contacts');
    }, []),
  );

  return [section, setSection] as const;
}

/** Hidden, a section goes on: its lists, an open chat, a call. */
function Place({ isOpen, children }: { isOpen: boolean; children: ReactNode }) {
  const isFocused = useIsFocused();
  return (
    <View style={isOpen ? styles.open : styles.hidden}>
      <IsShown value={isOpen && isFocused}>{children}</IsShown>
    </View>
  );
}

const styles = StyleSheet.create({
  open: { flex: 1 },
  hidden: { display: 'none' },
});
