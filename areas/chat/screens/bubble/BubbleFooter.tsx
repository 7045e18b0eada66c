import { StyleSheet, View } from 'react-native';

import type { ChatMessage, MessageStatus } from '@/areas/messages/records';
import { formatTime } from '@/base/dates';
import { Icon, type IconName } from '@/ui/Icon';
import { Text } from '@/ui/Text';
import { type Colors, spacing } from '@/ui/theme';

interface Mark {
  icon: IconName;
  size: number;
  color: keyof Colors;
  label: string;
}

const sent: Mark = { icon: 'checkmark', size: 14, color: 'bubbleNote', label: 'Sent' };

/** The delivery status of own messages. A failed one says so in words. */
const markByStatus: Record<MessageStatus, Mark | null> = {
  failed: null,
  sending: { ...sent, label: 'Sending' },
  queued: { icon: 'time-outline', size: 14, color: 'warning', label: 'Waiting for a connection' },
  sent,
  delivered: { icon: 'checkmark-done', size: 15, color: 'delivered', label: 'Delivered' },
  read: { icon: 'checkmark-done', size: 15, color: 'success', label: 'Read' },
};

/** What the marks of an own message say. */
export const statusLabelOf = ({ status = 'sent' }: ChatMessage): string =>
  markByStatus[status]?.label ?? 'Failed';

const timeTextOf = ({ edited, ts }: ChatMessage) => `${edited ? 'edited · ' : ''}${formatTime(ts)}`;
const isStarred = ({ starredBy }: ChatMessage) => Boolean(starredBy?.length);

interface FooterProps {
  message: ChatMessage;
  isOwn: boolean;
}

/** The time of a message, and its status. */
export function BubbleFooter({ message, isOwn }: FooterProps) {
  const time = timeTextOf(message);
  const mark = isOwn ? markByStatus[message.status ?? 'sent'] : null;
  return (
    <View style={styles.footer}>
      {isStarred(message) && <Icon name="star" size={11} color="bubbleNote" />}
      <Text
        variant="caption"
        color="bubbleNote"
        // Others see it from the bubble's side and colour.
        accessibilityLabel={isOwn ? `You, ${time}` : undefined}
        style={styles.time}
      >
        {time}
      </Text>
      {mark && (
        <View role="img" aria-label={mark.label}>
          <Icon name={mark.icon} size={mark.size} color={mark.color} />
        </View>
      )}
    </View>
  );
}

const characterWidth = 5.5;
const iconWidth = 18;
const gap = 16;
/** The width of a no-break space in the text's size. */
const spaceWidth = 4;

/**
 * Spaces as wide as the footer, to end a message's text with: the footer then lies on the last line
 * where it fits, otherwise below it.
 */
export function footerRoom(message: ChatMessage, isOwn: boolean): string {
  const icons = Number(isStarred(message)) + Number(isOwn && message.status !== 'failed');
  const width = timeTextOf(message).length * characterWidth + icons * iconWidth + gap;
  // Only the first space may break the line.
  return ` ${'\u00A0'.repeat(Math.ceil(width / spaceWidth) - 1)}`;
}

const styles = StyleSheet.create({
  footer: { flexDirection: 'row', alignItems: 'center', gap: spacing.tiny, minHeight: 16 },
  time: { fontSize: 11 },
});
