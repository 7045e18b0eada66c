/*
 * Draws one message of the chat as a bubble, or hands it over whole to a card of its own. The
 * bubble stacks the sender's name, the quote, the message's content, a failure notice and the
 * reactions, as far as the message has them. The content takes one of two layouts, depending on
 * whether there is media or formatting, or plain text alone. Nothing is kept in state here: all
 * comes from the props, the theme and, for the sender's name, the open chat.
 */
import { StyleSheet, View } from 'react-native';

import type { ChatMessage } from '@/areas/messages/records';
import {
  hasRenderableOrvantaRichContent,
  isPlainDocument,
  type OrvantaRichDocument,
  richMessagePlainFallback,
} from '@/areas/richText';
import { sanitizeUserFacingError } from '@/base/alerts/userFacingError';
import { Icon } from '@/ui/Icon';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { radii, spacing, useColors } from '@/ui/theme';
import { senderNameOf } from '../..';
import type { ShownInvoice } from '../../invoiceStates';
import { useChat } from '../chatContext';
import { BubbleFooter, footerRoom } from './BubbleFooter';
import { BubbleQuote } from './BubbleQuote';
import { BubbleRichText } from './BubbleRichText';
import { BubbleText } from './BubbleText';
import { BusinessCard, isBusinessCard } from './BusinessCard';
import { InvoiceCard, isInvoice } from './InvoiceCard';
import { mediaIn } from './media/mediaIn';
import { UploadLine } from './media/UploadLine';

interface MessageBubbleProps {
  message: ChatMessage;
  isOwn: boolean;
  hasName: boolean;
  /** The fill of own messages. */
  ownColor: string;
  query: string;
  /** Of an invoice. */
  invoice?: ShownInvoice | null;
  /** Highlights the message after a jump to it. */
  isTarget: boolean;
  onRetry: (message: ChatMessage) => void;
}

export function MessageBubble(props: MessageBubbleProps) {
  // The props are passed on whole to the cards and to the inner parts, so a new prop reaches them
  // without a change here.
  const { message, isOwn, hasName, ownColor, isTarget } = props;
  // Hooks must run in the same order at every render, so this one stands above the early returns.
  const colors = useColors();
  // Businesses print them: they stay what they are.
  if (isBusinessCard(message)) return <BusinessCard {...props} />;
  if (isInvoice(message)) return <InvoiceCard {...props} />;
  // Asked only after the two cards: a deleted invoice still goes to InvoiceCard, which gets the
  // flag within the message.
  if (message.deleted) {
    return (
      <View style={[styles.bubble, corner(isOwn), styles.outlined, { borderColor: colors.border }]}>
        <Text color="mutedText">🚫 Message deleted</Text>
      </View>
    );
  }
  // A failed status on a received message is ignored, as only the sender can send it again.
  const isFailed = isOwn && message.status === 'failed';
  return (
    <View
      style={[
        styles.bubble,
        corner(isOwn),
        { backgroundColor: isOwn ? ownColor : colors.bubble },
        isFailed && [styles.outlined, { borderColor: colors.danger }],
        isTarget && [styles.target, { outlineColor: colors.accent }],
      ]}
    >
      {hasName && <SenderName message={message} />}
      {message.replyTo && <BubbleQuote {...message.replyTo} />}
      <Words {...props} />
      {isFailed && <Failure {...props} />}
      {message.reactions && <Reactions emojis={Object.values(message.reactions)} />}
    </View>
  );
}

/** Subscribed, as the members' names may load after the messages. */
function SenderName({ message }: { message: ChatMessage }) {
  // The selector reads from the chat and not from the state it is given, but it still runs at each
  // change of the chat's store. The label is drawn again only when the resulting name differs.
  const name = useChat((_, chat) => senderNameOf(chat, message));
  return (
    <Text variant="label" color="softText" numberOfLines={1} style={styles.sender}>
      {name}
    </Text>
  );
}

/** Right-to-left texts end where the footer would lie. */
const rightToLeft = /[\u0590-\u08FF\uFB1D-\uFDFF\uFE70-\uFEFC]/;

/**
 * The cast checks nothing at run time. The order does the work: the second function only gets
 * documents that the first did not call plain.
 */
const isFormatted = ({ richDocument }: ChatMessage) =>
  !isPlainDocument(richDocument) &&
  hasRenderableOrvantaRichContent(richDocument as OrvantaRichDocument);

/**
 * Media and formatted texts are stacked, with the footer on a line below. A plain text shares its
 * last line with the footer, which lies over the bottom right corner.
 */
function Words({ message, isOwn, ownColor, query }: MessageBubbleProps) {
  const text = richMessagePlainFallback(message);
  const footer = <BubbleFooter message={message} isOwn={isOwn} />;
  const media = mediaIn(message);
  // A formatted document takes precedence over the plain caption. Without one, the text is drawn
  // only if it is not empty and belongs to a file, so a place does not show its link as words.
  if (media || isFormatted(message)) {
    return (
      <>
        {media?.drawn}
        {isFormatted(message) ? (
          <BubbleRichText message={message} ownColor={isOwn ? ownColor : undefined} />
        ) : (
          media?.hasCaption && text !== '' && <BubbleText text={text} query={query} />
        )}
        {isOwn && <UploadLine message={message} />}
        <View style={styles.footerLine}>{footer}</View>
      </>
    );
  }
  // One such character anywhere is enough: a long English text with a single Hebrew letter gets
  // the footer on its own line, and no room is kept for it in the text. The pattern has no g flag,
  // so each test starts at the beginning of the text.
  const hasOwnLine = rightToLeft.test(text);
  return (
    <View>
      <BubbleText text={text} query={query}>
        {!hasOwnLine && footerRoom(message, isOwn)}
      </BubbleText>
      <View style={hasOwnLine ? styles.footerLine : styles.footer}>{footer}</View>
    </View>
  );
}

/**
 * Shown for own failed messages only. The stored reason passes through the sanitizer before
 * anybody sees it; without a reason, just the first line stands there.
 */
function Failure({ message, onRetry }: MessageBubbleProps) {
  return (
    <View style={styles.failure}>
      <View style={styles.failureText}>
        <Text variant="caption" color="dangerText" style={styles.strong}>
          Failed · tap Retry
        </Text>
        {message.failedReason && (
          <Text variant="caption" color="bubbleNote">
            {sanitizeUserFacingError(message.failedReason)}
          </Text>
        )}
      </View>
      <Touchable feedback="fade" hitSlop={14} onPress={() => onRetry(message)} style={styles.retry}>
        <Icon name="refresh" size={14} />
        <Text variant="caption" style={styles.strong}>
          Retry
        </Text>
      </Touchable>
    </View>
  );
}

function Reactions({ emojis }: { emojis: string[] }) {
  const colors = useColors();
  // An empty record of reactions is truthy and gets past the bubble's check, so it ends here and
  // leaves no empty row. Equal emojis from several entries are not merged, which is why the index
  // serves as the key.
  if (!emojis.length) return null;
  return (
    <View style={styles.reactions}>
      {emojis.map((emoji, index) => (
        <View key={index} style={[styles.reaction, { backgroundColor: colors.bubbleInset }]}>
          <Text variant="note" style={styles.emoji}>
            {emoji}
          </Text>
        </View>
      ))}
    </View>
  );
}

const corner = (isOwn: boolean) => (isOwn ? styles.own : styles.received);

/**
 * The target's outline takes no room in the layout, unlike a border. The highlight therefore comes
 * and goes without moving the words, and can lie around the border of a failed message.
 */
const styles = StyleSheet.create({
  bubble: {
    maxWidth: '74%',
    paddingVertical: spacing.small,
    paddingHorizontal: spacing.snug,
    borderRadius: radii.bubble,
  },
  own: { alignSelf: 'flex-end', borderBottomRightRadius: 6 },
  received: { alignSelf: 'flex-start', borderBottomLeftRadius: 6 },
  outlined: { borderWidth: 1 },
  target: { outlineStyle: 'solid', outlineWidth: 2 },
  sender: { fontSize: 13, lineHeight: 18, marginBottom: 2 },
  footer: { position: 'absolute', right: 0, bottom: 0 },
  footerLine: { alignSelf: 'flex-end' },
  failure: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.snug,
    marginTop: spacing.tiny,
  },
  failureText: { flexShrink: 1 },
  strong: { fontWeight: '500' },
  retry: { flexDirection: 'row', alignItems: 'center', gap: spacing.tiny, marginLeft: 'auto' },
  reactions: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.tiny, marginTop: 6 },
  reaction: { minHeight: 24, justifyContent: 'center', paddingHorizontal: 7, borderRadius: 12 },
  emoji: { fontSize: 13 },
});
