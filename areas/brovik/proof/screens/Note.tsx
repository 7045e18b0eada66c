/*
 * Draws a tinted box with an optional heading, a line of text and whatever children it is given,
 * in that order.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { Text } from '@/ui/Text';
import { radii, spacing, useColors } from '@/ui/theme';

interface NoteProps {
  /**
   * An empty string counts as absent for title and text. Boolean() keeps it from being rendered
   * bare in the View, since React Native wants strings inside Text.
   */
  title?: string;
  text?: string;
  isDone?: boolean;
  children?: ReactNode;
}

/** A box within a card, for what is said of one matter. */
export function Note({ title, text, isDone = false, children }: NoteProps) {
  const colors = useColors();
  return (
    <View style={[styles.note, { backgroundColor: isDone ? colors.accentSoft : colors.raised }]}>
      {Boolean(title) && (
        <Text variant="overline" color={isDone ? 'accent' : 'mutedText'}>
          {title}
        </Text>
      )}
      {Boolean(text) && (
        <Text variant="note" color="softText">
          {text}
        </Text>
      )}
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  note: { gap: spacing.tiny, padding: spacing.snug, borderRadius: radii.medium },
});
