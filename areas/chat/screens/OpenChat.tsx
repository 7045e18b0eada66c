/*
 * Draws an open chat and holds the state that belongs to the screen alone: the open tool, the
 * message acted on, the previewed media and whether the search bar shows. Messages, selection and
 * the draft are kept in the session's store instead. The parts below get the session and a few
 * shared actions through a context, and those actions reach the list and the composer through
 * refs.
 */
import { useMemo, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useStore } from 'zustand';

import { RestoreAccessLine } from '@/areas/account/screens/RestoreAccessLine';
import { GroupPages } from '@/areas/groups/screens/info/GroupPages';
import type { ChatMessage } from '@/areas/messages/records';
import { CALLS_ENABLED } from '@/config/calls';
import { inbox } from '@/navigation/inbox';
import { useBack } from '@/navigation/useBack';
import { KeyboardSpace } from '@/ui/KeyboardSpace';
import { column, useColors } from '@/ui/theme';
import { useIsNarrow } from '@/ui/useIsNarrow';
import {
  type ChatConversation,
  type ChatSession,
  clearSelection,
  searchMessages,
  selectMessage,
  setReplyTarget,
} from '..';
import { pictureAt } from '../media/mediaSource';
import { type ChatScreen, ChatScreenContext } from './chatContext';
import { askToDiscard } from './composer/askToDiscard';
import { ChatFooter } from './composer/ChatFooter';
import type { ComposerHandle } from './composer/Composer';
import { MediaCaptionScreen } from './composer/MediaCaptionScreen';
import { ChatHeader } from './header/ChatHeader';
import { chatName } from './header/chatName';
import { PinnedBar } from './header/PinnedBar';
import { SearchBar } from './header/SearchBar';
import { SelectionBar } from './header/SelectionBar';
import { MessageList, type MessageListHandle } from './list/MessageList';
import { AccentPicker } from './sheets/AccentPicker';
import { ChatMenu, type ChatTool } from './sheets/ChatMenu';
import { ContactInfo } from './sheets/ContactInfo';
import { ChatMediaGallery } from './sheets/MediaGallery';
import { MessageActions } from './sheets/MessageActions';
import { SavedMessagesList, StarredMessagesList } from './sheets/MessageLists';
import { MessageSounds } from './sheets/MessageSounds';
import { startChatCall } from './startChatCall';
import { useTargetMessage } from './useTargetMessage';
import { MediaPreview } from './viewer/MediaPreview';

export interface ChatViewProps {
  contact: ChatConversation;
  /** Called by the header's arrow, and by the phone's back button when nothing is open on top. */
  onBack?: () => void;
}

interface OpenChatProps extends ChatViewProps {
  chat: ChatSession;
}

/**
 * Spread into MediaPreview as props. Spreading null adds none, so a closed preview gets only its
 * onClose.
 */
interface Previewed {
  media: ChatMessage;
  /**
   * May be left out or empty: a photo from the group pages comes with an empty list.
   */
  items?: readonly ChatMessage[];
}

/**
 * Takes the place of a missing onBack, so the code that leaves the chat can call it without a
 * check.
 */
const stay = () => {};

export function OpenChat({ chat, contact: opened, onBack = stay }: OpenChatProps) {
  // Once the store has the group's record, its name and picture replace those the screen was
  // opened with, so a rename shows at once in the header, the menu and the contact sheet. Without
  // a record the opened contact is used as it came.
  const group = useStore(chat.store, (state) => state.groupInfo);
  const contact = group
    ? { ...opened, groupName: group.group_name, groupAvatar: group.group_image_url ?? undefined }
    : opened;
  const colors = useColors();
  const insets = useSafeAreaInsets();
  const isNarrow = useIsNarrow();
  const list = useRef<MessageListHandle>(null);
  const composer = useRef<ComposerHandle>(null);
  const [searchOpen, setSearchOpen] = useState(false);
  // One value for all tools, so no two are open together. Closing names the tool that closes: if
  // the menu sets 'contact' and then closes itself, close('menu') finds 'contact' and leaves it
  // open.
  const [tool, setTool] = useState<ChatTool | null>(null);
  const [previewed, setPreviewed] = useState<Previewed | null>(null);
  const [actionMessage, setActionMessage] = useState<ChatMessage | null>(null);

  // Stays the same object while chat does, so a render of this screen doesn't by itself redraw
  // those who read the context. The functions use only chat, state setters and refs. A prop or
  // state value read in here would go stale unless it joined the dependencies.
  const screen = useMemo<ChatScreen>(() => {
    // Names the conversation along with the message, so the target is tied to the chat it belongs
    // to.
    const showMessage = (messageId: string) =>
      inbox.leave({ pendingChatTarget: { conversationId: chat.conversationId, messageId } });
    return {
      chat,
      // Both selects the message in the store and opens its actions. The onClose given to
      // MessageActions below clears only actionMessage, not the selection.
      handleLongPress(message) {
        selectMessage(chat, message);
        setActionMessage(message);
      },
      reply(message) {
        // A selection and a reply don't go together: the selection ends before the target is set,
        // and the composer gets the focus last.
        clearSelection(chat);
        setReplyTarget(chat, message);
        composer.current?.focus();
      },
      previewMedia: (media, items) => setPreviewed({ media, items }),
      scrollToLatest: () => list.current?.scrollToLatest(),
      showMessage,
      showHit({ id }) {
        // An empty query filters out no message, so the hit can be shown among its neighbours and
        // not just among the other hits.
        searchMessages(chat, '');
        setSearchOpen(false);
        showMessage(id);
      },
    };
  }, [chat]);
  // The ref is read when a message is to be shown, not now. The list isn't mounted yet during the
  // first render.
  useTargetMessage(chat, {
    show: (reference) => list.current?.show(reference),
    endSearch: () => setSearchOpen(false),
  });
  /** A tool that opens from another one replaces it. */
  const close = (closing: ChatTool) => () => setTool((now) => (now === closing ? null : now));
  const toggleSearch = () => setSearchOpen(!searchOpen);
  // Open sheets handle the back action before this.
  const leave = () => {
    // Read at the moment of leaving, so the screen needn't redraw as a recording goes on. Only a
    // recording asks first; the footer and the menu get onBack itself and so pass by this
    // question.
    if (chat.store.getState().voiceRecording) askToDiscard('audio note', onBack);
    else onBack();
  };
  // With the search open, the first back action closes the bar and the next one leaves. The
  // header's arrow calls leave either way.
  useBack(searchOpen ? () => setSearchOpen(false) : leave);

  // On a narrow screen the search is opened from the menu, and the header gets onSearch only while
  // the bar is open. On a wide one the header has it at all times and the menu doesn't.
  return (
    <ChatScreenContext value={screen}>
      <KeyboardSpace
        style={[
          styles.screen,
          { backgroundColor: colors.background },
          { paddingLeft: insets.left, paddingRight: insets.right },
        ]}
      >
        <View style={{ paddingTop: insets.top, backgroundColor: colors.bar }}>
          <SelectionBar />
          <ChatHeader
            contact={contact}
            onBack={leave}
            onSearch={isNarrow && !searchOpen ? undefined : toggleSearch}
            onMenu={() => setTool('menu')}
            onContact={() => setTool('contact')}
          />
          <PinnedBar />
          {searchOpen && <SearchBar />}
        </View>
        <RestoreAccessLine />
        <MessageList ref={list} />
        <ChatFooter composer={composer} onLeave={onBack} />
      </KeyboardSpace>
      {chat.isGroup && (
        <GroupPages
          group={chat}
          known={{ name: chatName(contact), avatar: contact.groupAvatar || contact.avatar }}
          onViewPhoto={(...photo) => screen.previewMedia(pictureAt(...photo), [])}
        />
      )}
      <MessageActions message={actionMessage} onClose={() => setActionMessage(null)} />
      <ChatMenu
        isOpen={tool === 'menu'}
        title={chatName(contact)}
        onClose={close('menu')}
        onSearch={isNarrow ? toggleSearch : undefined}
        onOpen={setTool}
        onLeave={onBack}
      />
      {tool === 'contact' && (
        <ContactInfo
          contact={contact}
          onClose={close('contact')}
          onOpen={setTool}
          onSearch={() => setSearchOpen(true)}
          onCall={CALLS_ENABLED ? (isVideo) => startChatCall(chat, contact, isVideo) : undefined}
        />
      )}
      {tool === 'sounds' && <MessageSounds onClose={close('sounds')} />}
      <MediaCaptionScreen />
      <MediaPreview {...previewed} onClose={() => setPreviewed(null)} />
      <ChatMediaGallery isOpen={tool === 'gallery'} onClose={close('gallery')} />
      <StarredMessagesList isOpen={tool === 'starred'} onClose={close('starred')} />
      <SavedMessagesList isOpen={tool === 'saved'} onClose={close('saved')} />
      <AccentPicker isOpen={tool === 'accent'} onClose={close('accent')} />
    </ChatScreenContext>
  );
}

/**
 * column is spread last, so its values win over flex where both set the same one.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, ...column },
});
