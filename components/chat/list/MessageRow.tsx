import { memo } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';

import { retryMessage } from '@/lib/chat';
import type { ChatMessage } from '@/lib/messages/records';
import { Text } from '../../ui/Text';
import { spacing } from '../../ui/theme';
import { MessageBubble } from '../bubble/MessageBubble';
import { type ChatScreen, useChatScreen } from '../chatContext';
import { DayDivider, UnreadSeparator } from './dividers';
import { SwipeToReply } from './SwipeToReply';

interface MessageRowProps {
  message: ChatMessage;
  /** The day that begins with this message; "" when it goes on. */
  day: string;
  isFirstUnread: boolean;
  /** The one before is by somebody else, or from another day. */
  isRunStart: boolean;
  /** Says whose it is: in groups, where somebody else begins. */
  hasName: boolean;
  ownColor: string;
  query: string;
  isTarget: boolean;
}

/** One line of the conversation. It draws again only when something that it shows has changed. */
export const MessageRow = memo(function MessageRow(props: MessageRowProps) {
  const { message, day, isFirstUnread, isRunStart } = props;
  const screen = useChatScreen();
  return (
    <View style={styles.row}>
      {day !== '' && <DayDivider day={day} />}
      {isFirstUnread && <UnreadSeparator />}
      {message.type === 'system' ? (
        <Text variant="caption" color="mutedText" style={styles.event}>
          {message.text || 'Group update'}
        </Text>
      ) : (
        <View style={!isFirstUnread && (isRunStart ? styles.runStart : styles.next)}>
          <Message {...props} screen={screen} />
        </View>
      )}
    </View>
  );
});

function Message({ screen, message, ...looks }: MessageRowProps & { screen: ChatScreen }) {
  const { chat, openActions, reply } = screen;
  const isOwn = message.sender === chat.me;
  const bubble = (
    <MessageBubble
      {...looks}
      message={message}
      isOwn={isOwn}
      onRetry={() => void retryMessage(chat, message)}
    />
  );
  if (message.deleted) return bubble;
  return (
    <SwipeToReply onReply={() => reply(message)}>
      <Pressable delayLongPress={350} focusable={false} onLongPress={() => openActions(message)}>
        {bubble}
      </Pressable>
    </SwipeToReply>
  );
}

const styles = StyleSheet.create({
  row: { paddingHorizontal: spacing.snug },
  runStart: { marginTop: 10 },
  next: { marginTop: 3 },
  event: { marginTop: spacing.snug, marginBottom: 2, textAlign: 'center' },
});
