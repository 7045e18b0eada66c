/*
 * Shows above the text which message is being answered, with a small picture or an icon where
 * there is one, and a button that drops the reply. The target lives in the chat's store: the bar
 * appears when `replyTarget` is set and goes when `setReplyTarget` clears it.
 */
import { Image } from 'expo-image';
import { StyleSheet, View } from 'react-native';

import type { ChatMessage, ReplyQuote } from '@/areas/messages/records';
import { compactMessagePreview, firstRichImage } from '@/areas/richText';
import { Icon } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { ownDirection, Text } from '@/ui/Text';
import { radii, spacing, useColors } from '@/ui/theme';
import { type ChatSession, senderNameOf, setReplyTarget } from '../..';
import { mediaTypeOf } from '../../media/attachment';
import { useChat, useChatScreen } from '../chatContext';
import { useMediaAddress } from '../useMediaAddress';

/**
 * Passed to the preview as its limit; the row itself shows one line, so the screen's width usually
 * cuts sooner.
 */
const maxLength = 180;

export function ReplyPreview() {
  const colors = useColors();
  const { chat } = useChatScreen();
  const target = useChat((state) => state.replyTarget);
  // Spreading null gives an empty object, so `useMediaAddress` can be called before the early
  // return below. Hooks have to run in the same order on each render, with or without a target.
  const message = { ...target };
  const address = useMediaAddress(message);
  if (!target) return null;
  // Stays falsy until an image has an address. The icon is then tried instead, and it shows only
  // if the formatted text contains a picture.
  const picture = mediaTypeOf(message) === 'image' && address;
  return (
    <View style={[styles.reply, { borderLeftColor: colors.accent }]}>
      {picture ? (
        <Image source={picture} contentFit="cover" style={styles.picture} />
      ) : (
        firstRichImage(message) && <Icon name="image-outline" color="mutedText" />
      )}
      <View style={styles.words}>
        <Text variant="label" color="accent" numberOfLines={1}>
          Replying to {nameOf(chat, target)}
        </Text>
        <Text variant="note" color="mutedText" numberOfLines={1} style={ownDirection}>
          {compactMessagePreview(message, maxLength)}
        </Text>
      </View>
      <IconButton
        icon="close"
        label="Don't reply"
        size={20}
        onPress={() => setReplyTarget(chat, null)}
      />
    </View>
  );
}

function nameOf(chat: ChatSession, target: ChatMessage | ReplyQuote): string {
  // A restored draft has only the name.
  const name = 'ts' in target ? senderNameOf(chat, target) : target.senderName;
  // "You" becomes "Replying to yourself", and an empty name becomes "Replying to Member".
  return name === 'You' ? 'yourself' : name || 'Member';
}

const styles = StyleSheet.create({
  reply: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    marginBottom: 6,
    paddingVertical: 2,
    paddingLeft: spacing.snug,
    borderLeftWidth: 3,
    borderRadius: 3,
  },
  picture: { width: 36, height: 36, borderRadius: radii.small },
  words: { flex: 1, minWidth: 0 },
});
