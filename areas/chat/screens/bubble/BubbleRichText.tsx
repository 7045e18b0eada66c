import { useCallback } from 'react';
import { useWindowDimensions } from 'react-native';

import type { ChatMessage } from '@/areas/messages/records';
import { OrvantaRichDocumentRenderer } from '@/areas/richText/screens/document/OrvantaRichDocumentRenderer';
import { column, spacing, useColors } from '@/ui/theme';
import { pictureKeysOf } from '../..';
import { useChatScreen } from '../chatContext';

interface BubbleRichTextProps {
  message: ChatMessage;
  /** The fill of own messages; none for those of others. */
  ownColor?: string;
}

/** A message with headings, lists, tables, colours or pictures. */
export function BubbleRichText({ message, ownColor }: BubbleRichTextProps) {
  const colors = useColors();
  const { chat } = useChatScreen();
  const { width } = useWindowDimensions();
  const pictureKeys = useCallback(() => pictureKeysOf(chat, message), [chat, message]);
  return (
    <OrvantaRichDocumentRenderer
      document={message.richDocument}
      background={ownColor ?? colors.bubble}
      maxWidth={widthWithin(Math.min(width, column.maxWidth))}
      pictureKeys={pictureKeys}
    />
  );
}

/** What a bubble leaves to its words on a screen of that width. */
const widthWithin = (screen: number) =>
  Math.floor((screen - 2 * spacing.snug) * bubbleShare) - 2 * spacing.snug;

/** Of the row, as the bubble's own style has it. */
const bubbleShare = 0.74;
