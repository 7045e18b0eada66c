/*
 * Draws the quoted message at the top of a reply: the sender's name, or "Message" without one,
 * over a single line of content.
 */
import { StyleSheet, View } from 'react-native';

import { isMediaType, mediaWords } from '@/areas/messages/mediaKinds';
import type { ReplyQuote } from '@/areas/messages/records';
import { ownDirection, Text } from '@/ui/Text';
import { useColors } from '@/ui/theme';

/** The message that this one answers. */
export function BubbleQuote({ senderName, type = '', text }: ReplyQuote) {
  const colors = useColors();
  // Media get the fixed line for their kind. Audio is the exception and shows the quote's own
  // text, like anything that isn't media.
  return (
    <View
      style={[
        styles.quote,
        { backgroundColor: colors.bubbleInset, borderLeftColor: colors.accent },
      ]}
    >
      <Text variant="label" color="accent" numberOfLines={1} style={styles.name}>
        {senderName || 'Message'}
      </Text>
      <Text variant="note" color="softText" numberOfLines={1} style={ownDirection}>
        {isMediaType(type) && type !== 'audio' ? mediaWords[type].line : text}
      </Text>
    </View>
  );
}

/**
 * The negative margin lets the quote reach 4 further out on both sides than the words below it.
 */
const styles = StyleSheet.create({
  quote: {
    marginHorizontal: -4,
    marginBottom: 6,
    paddingVertical: 6,
    paddingHorizontal: 10,
    borderLeftWidth: 3,
    borderRadius: 10,
    borderTopLeftRadius: 6,
    borderBottomLeftRadius: 6,
  },
  name: { fontSize: 13, lineHeight: 18 },
});
