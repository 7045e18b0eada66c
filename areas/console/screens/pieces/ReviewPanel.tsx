import { type ReactNode, useContext, useRef } from 'react';
import { StyleSheet, View } from 'react-native';

import { Card } from '@/ui/Card';
import { IconButton } from '@/ui/IconButton';
import { type Fact, Facts } from '@/ui/records/Facts';
import { ScrollTo } from '@/ui/Screen';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { Block } from './Block';

interface ReviewPanelProps {
  title: string;
  /** What is reviewed. */
  subject: string;
  facts: readonly Fact[];
  onClose: () => void;
  /** The decisions, and what else belongs to the case. */
  children: ReactNode;
}

/** An opened case. Comes into view by itself, as its queue may be longer than the screen. */
export function ReviewPanel({ title, subject, facts, onClose, children }: ReviewPanelProps) {
  const scrollTo = useContext(ScrollTo);
  const isShown = useRef(false);
  return (
    <View
      onLayout={({ nativeEvent }) => {
        if (!isShown.current) scrollTo(nativeEvent.layout.y);
        isShown.current = true;
      }}
    >
      <Block title={title}>
        <Card style={styles.card}>
          <View style={styles.head}>
            <Text variant="heading" style={styles.subject}>
              {subject}
            </Text>
            <IconButton icon="close" label="Close" onPress={onClose} style={styles.close} />
          </View>
          <Facts facts={facts} />
          {children}
        </Card>
      </Block>
    </View>
  );
}

const styles = StyleSheet.create({
  card: { gap: spacing.snug },
  head: { flexDirection: 'row', alignItems: 'center' },
  subject: { flex: 1 },
  close: { margin: -spacing.small },
});
