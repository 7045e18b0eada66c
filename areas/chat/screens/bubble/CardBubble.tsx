/*
 * Frames the business and invoice cards alike: a line with their source, then the content, on the
 * right for own messages and on the left for received ones.
 */
import type { PropsWithChildren } from 'react';
import { StyleSheet, View } from 'react-native';

import { Text } from '@/ui/Text';
import { radii, spacing, useColors } from '@/ui/theme';

interface CardBubbleProps {
  isOwn: boolean;
  /**
   * Used only when isOwn is set; received cards take the theme's bubble colour.
   */
  ownColor: string;
  /** Where it comes from. */
  source: string;
}

/** A message that a module of Orvanta has written, with something to press. */
export function CardBubble({
  isOwn,
  ownColor,
  source,
  children,
}: PropsWithChildren<CardBubbleProps>) {
  const colors = useColors();
  return (
    <View
      style={[
        styles.card,
        isOwn ? styles.own : styles.received,
        { backgroundColor: isOwn ? ownColor : colors.bubble },
      ]}
    >
      <Text variant="overline" color="bubbleNote">
        {source}
      </Text>
      {children}
    </View>
  );
}

/**
 * On a row 300 wide the card takes 258; from about 396 on it stays at 340.
 */
const styles = StyleSheet.create({
  card: {
    width: '86%',
    maxWidth: 340,
    gap: spacing.small,
    padding: 14,
    borderRadius: radii.bubble,
  },
  own: { alignSelf: 'flex-end', borderBottomRightRadius: 6 },
  received: { alignSelf: 'flex-start', borderBottomLeftRadius: 6 },
});
