/*
 * Frames an opened case: a heading with a close button, the facts, a field for the reason and then
 * the caller's own content. It keeps no state, so the reason comes in as a prop and each edit goes
 * back out through onReason. Closing is likewise left to the caller, who has to stop rendering the
 * panel.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { Card } from '@/ui/Card';
import { IconButton } from '@/ui/IconButton';
import { type Fact, Facts } from '@/ui/records/Facts';
import { IntoView } from '@/ui/ShowPart';
import { Text } from '@/ui/Text';
import { TextField } from '@/ui/TextField';
import { spacing } from '@/ui/theme';
import { Block } from './Block';

interface ReviewPanelProps {
  title: string;
  /** What is reviewed. */
  subject: string;
  facts: readonly Fact[];
  /** Why it is held or rejected. */
  reason: string;
  /**
   * Gets the whole text after each change, at most 300 characters as the field limits it. A caller
   * that doesn't store it and pass it back loses what was typed.
   */
  onReason: (reason: string) => void;
  onClose: () => void;
  /** The decisions, and what else belongs to the case. */
  children: ReactNode;
}

/** An opened case. */
export const ReviewPanel = ({
  title,
  subject,
  facts,
  reason,
  onReason,
  onClose,
  children,
}: ReviewPanelProps) => (
  <IntoView>
    <Block title={title}>
      <Card style={styles.card}>
        <View style={styles.head}>
          <Text variant="heading" style={styles.subject}>
            {subject}
          </Text>
          <IconButton icon="close" label="Close" onPress={onClose} style={styles.close} />
        </View>
        <Facts facts={facts} />
        <TextField
          multiline
          label="Reason for holding or rejecting"
          placeholder="The person reads it"
          maxLength={300}
          value={reason}
          onChangeText={onReason}
        />
        {children}
      </Card>
    </Block>
  </IntoView>
);

/**
 * The negative margin on the close button makes it count for less than its full size in the
 * layout, so it adds less height to the heading row.
 */
const styles = StyleSheet.create({
  card: { gap: spacing.snug },
  head: { flexDirection: 'row', alignItems: 'center' },
  subject: { flex: 1 },
  close: { margin: -spacing.small },
});
