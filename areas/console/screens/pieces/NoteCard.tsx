/*
 * Stacks a strong title, muted paragraphs and whatever children are passed in one card, as the
 * promotion form does with its fields and button; paragraphs are keyed by position, so equal notes
 * do no harm.
 */
import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';

import { Card } from '@/ui/Card';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';

interface NoteCardProps {
  title: string;
  /** One paragraph each. */
  notes: string[];
  /** Fields and buttons. */
  children?: ReactNode;
}

export const NoteCard = ({ title, notes, children }: NoteCardProps) => (
  <Card style={styles.card}>
    <Text variant="strong">{title}</Text>
    {notes.map((note, index) => (
      <Text key={index} variant="note" color="mutedText">
        {note}
      </Text>
    ))}
    {children}
  </Card>
);

const styles = StyleSheet.create({ card: { gap: spacing.small } });
