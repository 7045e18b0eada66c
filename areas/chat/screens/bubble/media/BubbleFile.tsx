/*
 * Draws a document as a row with an icon, its name and a line of details. The descriptor derived
 * from the message supplies the words, and a press hands the message itself to the opener.
 */
import { StyleSheet, View } from 'react-native';

import type { ChatMessage } from '@/areas/messages/records';
import { Icon } from '@/ui/Icon';
import { Text } from '@/ui/Text';
import { radii, spacing, useColors } from '@/ui/theme';
import { formatAttachmentSize, getAttachmentDescriptor } from '../../../media/attachment';
import { openAttachment } from '../../../media/openAttachment';
import { MediaTouch } from './MediaTouch';

/** A document, which opens in another app. */
export function BubbleFile({ message }: { message: ChatMessage }) {
  const colors = useColors();
  const { name, extension, size } = getAttachmentDescriptor(message);
  // Empty parts drop out together with their dot. An extension of PDF with an empty size text
  // gives "PDF"; a missing extension gives "FILE", so the line is never blank.
  const details = [extension || 'FILE', formatAttachmentSize(size)].filter(Boolean).join(' · ');
  return (
    <MediaTouch
      message={message}
      label={`Open ${name}`}
      onPress={() => void openAttachment(message)}
      style={styles.file}
    >
      <View style={[styles.sign, { backgroundColor: colors.bubbleInset }]}>
        <Icon name="document-text-outline" size={22} color="text" />
      </View>
      <View style={styles.words}>
        <Text variant="label" numberOfLines={2}>
          {name}
        </Text>
        <Text variant="caption" color="bubbleNote">
          {details}
        </Text>
      </View>
    </MediaTouch>
  );
}

/**
 * The words may shrink, so a long name wraps to its two lines beside the icon instead of pushing
 * past the bubble's edge.
 */
const styles = StyleSheet.create({
  file: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.snug,
    minWidth: 176,
    minHeight: 44,
    borderRadius: radii.tile,
  },
  sign: {
    width: 40,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radii.tile,
  },
  words: { flexShrink: 1 },
});
