import { useMemo, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { RestoreAccessLine } from '@/areas/account/screens/RestoreAccessLine';
import { GroupPages } from '@/areas/groups/screens/info/GroupPages';
import type { ChatMessage } from '@/areas/messages/records';
import { useBack } from '@/navigation/useBack';
import { KeyboardSpace } from '@/ui/KeyboardSpace';
import { column, useColors } from '@/ui/theme';
import { useIsNarrow } from '@/ui/useIsNarrow';
import { type ChatSession, setReplyTarget } from '..';
import type { ChatViewProps } from './ChatView';
import { type ChatScreen, ChatScreenContext } from './chatContext';
import { ChatFooter } from './composer/ChatFooter';
import type { ComposerHandle } from './composer/Composer';
import { MediaCaptionScreen } from './composer/MediaCaptionScreen';
import { ChatHeader, chatName } from './header/ChatHeader';
import { SearchBar } from './header/SearchBar';
import { MessageList, type MessageListHandle } from './list/MessageList';
import { AccentPicker } from './sheets/AccentPicker';
import { ChatMenu } from './sheets/ChatMenu';
import { MessageActions } from './sheets/MessageActions';
import { SavedMessagesList } from './sheets/SavedMessagesList';
import { useTargetMessage } from './useTargetMessage';
import { MediaPreview } from './viewer/MediaPreview';

interface OpenChatProps extends ChatViewProps {
  chat: ChatSession;
}

const stay = () => {};

export function OpenChat({ chat, contact, onBack = stay }: OpenChatProps) {
  const colors = useColors();
  const insets = useSafeAreaInsets();
  const isNarrow = useIsNarrow();
  const list = useRef<MessageListHandle>(null);
  const composer = useRef<ComposerHandle>(null);
  const [searchOpen, setSearchOpen] = useState(false);
  const [isMenuOpen, setMenuOpen] = useState(false);
  const [isSavedOpen, setSavedOpen] = useState(false);
  const [isAccentOpen, setAccentOpen] = useState(false);
  const [previewed, setPreviewed] = useState<ChatMessage | null>(null);
  const [actionMessage, setActionMessage] = useState<ChatMessage | null>(null);

  const screen = useMemo<ChatScreen>(
    () => ({
      chat,
      handleLongPress: setActionMessage,
      reply(message) {
        setReplyTarget(chat, message);
        composer.current?.focus();
      },
      previewMedia: setPreviewed,
      scrollToLatest: () => list.current?.scrollToLatest(),
      showMessage: (reference) => list.current?.show(reference),
    }),
    [chat],
  );
  useTargetMessage(chat, screen.showMessage);
  const toggleSearch = () => setSearchOpen(!searchOpen);
  // Open sheets handle the back action before this.
  useBack(searchOpen ? () => setSearchOpen(false) : onBack);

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
          <ChatHeader
            contact={contact}
            onBack={onBack}
            onSearch={isNarrow && !searchOpen ? undefined : toggleSearch}
            onMenu={() => setMenuOpen(true)}
          />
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
        />
      )}
      <MessageActions message={actionMessage} onClose={() => setActionMessage(null)} />
      <ChatMenu
        isOpen={isMenuOpen}
        title={chatName(contact)}
        onClose={() => setMenuOpen(false)}
        onSearch={isNarrow ? toggleSearch : undefined}
        onAccent={() => setAccentOpen(true)}
        onSavedMessages={() => setSavedOpen(true)}
        onLeave={onBack}
      />
      <MediaCaptionScreen />
      <MediaPreview media={previewed} onClose={() => setPreviewed(null)} />
      <SavedMessagesList isOpen={isSavedOpen} onClose={() => setSavedOpen(false)} />
      <AccentPicker isOpen={isAccentOpen} onClose={() => setAccentOpen(false)} />
    </ChatScreenContext>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, ...column },
});
