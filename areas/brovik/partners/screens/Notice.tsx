import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';

import { Card } from '@/ui/Card';
import { Text } from '@/ui/Text';
import { type Colors, spacing } from '@/ui/theme';

interface NoticeProps {
  title: string;
  /** Of the title, for good and bad news. */
  color?: keyof Colors;
  note?: string;
  children?: ReactNode;
}

/** Where something stands, in a few words. */
export const Notice = ({ title, color = 'mutedText', note, children }: NoticeProps) => (
  <Card style={styles.notice}>
    <Text variant="overline" color={color}>
      {title}
    </Text>
    {children}
    {Boolean(note) && (
      <Text variant="note" color="softText">
        {note}
      </Text>
    )}
  </Card>
);

const styles = StyleSheet.create({ notice: { gap: spacing.tiny } });
