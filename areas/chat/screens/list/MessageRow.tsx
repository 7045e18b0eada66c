import { memo } from 'react';
import { type GestureResponderEvent, Pressable, StyleSheet, View } from 'react-native';

import type { ChatMessage } from '@/areas/messages/records';
import { SafeRow } from '@/ui/SafeRow';
import { Text } from '@/ui/Text';
import { radii, spacing, useColors } from '@/ui/theme';
import { retryMessage, senderNameOf, toggleSelected } from '../..';
import { statusLabelOf } from '../bubble/BubbleFooter';
import { isInvoice, spokenInvoice, useInvoice } from '../bubble/InvoiceCard';
import { MessageBubble } from '../bubble/MessageBubble';
import { useChat, useChatScreen } from '../chatContext';
import { DayDivider, UnreadSeparator } from './dividers';
import { SwipeToReply } from './SwipeToReply';
import { spokenMessage } from './spokenMessage';
import { useLongPress } from './useLongPress';

interface MessageRowProps {
  message: ChatMessage;
  /** The day above this message; "" if it is the same as that of the one before. */
  day: string;
  isFirstUnread: boolean;
  /** The message before it is by somebody else or from another day. */
  isRunStart: boolean;
  /** Shows the sender's name: in groups, at the start of a run. */
  hasName: boolean;
  ownColor: string;
  query: string;
  isTarget: boolean;
}

/** Memoised: it draws again only when its own props change. */
export const MessageRow = memo(function MessageRow(props: MessageRowProps) {
  const { message, day, isFirstUnread } = props;
  return (
    <View style={styles.row}>
      {day !== '' && <DayDivider day={day} />}
      {isFirstUnread && <UnreadSeparator />}
      {message.type === 'system' ? (
        <Text variant="caption" color="mutedText" style={styles.event}>
          {message.text || 'Group update'}
        </Text>
      ) : (
        <SafeRow of={message}>{() => <Message {...props} />}</SafeRow>
      )}
    </View>
  );
});

function Message({ message, isRunStart, isFirstUnread, ...looks }: MessageRowProps) {
  const { chat, reply, handleLongPress, showHit } = useChatScreen();
  const longPress = useLongPress(message);
  const isSelecting = useChat((state) => state.selectedMessageIds.length > 0);
  const isSelected = useChat((state) => state.selectedMessageIds.includes(message.id));
  const senderName = useChat(() => senderNameOf(chat, message));
  const isOwn = message.sender === chat.me;
  const invoice = useInvoice(message);
  const { accentSoft } = useColors();
  const spoken = spokenMessage(message, {
    senderName,
    card: isInvoice(message) ? spokenInvoice(message, invoice) : '',
    status: isOwn ? statusLabelOf(message) : '',
  });
  const distance = !isFirstUnread && (isRunStart ? styles.runStart : styles.next);
  const bubble = (
    <MessageBubble
      {...looks}
      message={message}
      isOwn={isOwn}
      invoice={invoice}
      onRetry={() => void retryMessage(chat, message)}
    />
  );
  if (message.deleted) return <View style={distance}>{bubble}</View>;
  return (
    <SwipeToReply onReply={() => reply(message)} style={distance}>
      <Pressable
        role="group"
        aria-label={(isSelected ? 'Selected. ' : '') + spoken}
        accessibilityActions={spokenActions}
        onAccessibilityAction={({ nativeEvent }) =>
          nativeEvent.actionName === 'reply' ? reply(message) : handleLongPress(message)
        }
        onPress={(event) => {
          if (isSelecting) toggleSelected(chat, message);
          else if (isKeyPress(event)) handleLongPress(message);
          else if (looks.query.trim()) showHit(message);
        }}
        {...longPress}
        style={isSelected && [styles.selected, { backgroundColor: accentSoft }]}
      >
        {bubble}
      </Pressable>
    </SwipeToReply>
  );
}

/** For people who can neither hold nor swipe a message. */
const spokenActions = [
  { name: 'longpress', label: 'Message actions' },
  { name: 'reply', label: 'Reply' },
];

/** By the Enter key, in a browser. */
const isKeyPress = (event: GestureResponderEvent): boolean => 'key' in event;

const styles = StyleSheet.create({
  row: { paddingHorizontal: spacing.snug },
  runStart: { marginTop: 10 },
  next: { marginTop: 3 },
  selected: { borderRadius: radii.bubble },
  event: { marginTop: spacing.snug, marginBottom: 2, textAlign: 'center' },
});
