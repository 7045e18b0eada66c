/*
 * Groups fields under a title that screen readers announce as a heading, with an optional note
 * close below it and the children after both.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { Text } from '../Text';
import { spacing, useColors } from '../theme';

interface FormSectionProps {
  title: string;
  note?: string;
  children?: ReactNode;
}

/** A part of a long form in a Screen, below a line from edge to edge. */
export function FormSection({ title, note, children }: FormSectionProps) {
  const colors = useColors();
  return (
    <View style={[styles.section, { borderColor: colors.border }]}>
      <View style={styles.words}>
        <Text variant="overline" accessibilityRole="header">
          {title}
        </Text>
        {Boolean(note) && (
          <Text variant="note" color="mutedText">
            {note}
          </Text>
        )}
      </View>
      {children}
    </View>
  );
}

/**
 * The negative side margin cancels the gutter of the parent, and equal padding puts the content
 * back in line, so only the border reaches the edges.
 */
const styles = StyleSheet.create({
  section: {
    gap: 10,
    marginTop: 2,
    marginHorizontal: -spacing.gutter,
    paddingTop: 18,
    paddingHorizontal: spacing.gutter,
    borderTopWidth: 1,
  },
  words: { gap: 2, marginBottom: 2 },
});
