import { type ReactNode, useContext, useRef } from 'react';
import { StyleSheet, View } from 'react-native';

import { Card } from '@/ui/Card';
import { IconButton } from '@/ui/IconButton';
import { ScrollTo } from '@/ui/Screen';
import { Text } from '@/ui/Text';
import { type Colors, spacing } from '@/ui/theme';
import { Block } from './Block';

interface Fact {
  label: string;
  value: string;
  color?: keyof Colors;
  /** Takes the whole line, as ids do. */
  wide?: boolean;
}

interface ReviewPanelProps {
  title: string;
  /** What is reviewed. */
  subject: string;
  facts: Fact[];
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
          <View style={styles.facts}>
            {facts.map(({ label, value, color, wide }) => (
              <View key={label} accessible style={[styles.fact, wide && styles.wide]}>
                <Text variant="overline" color="mutedText">
                  {label}
                </Text>
                <Text variant="note" color={color}>
                  {value}
                </Text>
              </View>
            ))}
          </View>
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
  facts: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.snug },
  fact: { flexGrow: 1, flexBasis: '40%', gap: 2 },
  wide: { flexBasis: '100%' },
});
