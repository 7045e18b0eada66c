import { StyleSheet, View } from 'react-native';

import { Text } from '@/ui/Text';
import { spacing, useColors } from '@/ui/theme';

export const DayDivider = ({ day }: { day: string }) => (
  <Text variant="overline" color="mutedText" accessibilityRole="header" style={styles.day}>
    {day}
  </Text>
);

export function UnreadSeparator() {
  const colors = useColors();
  const line = <View style={[styles.line, { backgroundColor: colors.accent }]} />;
  return (
    <View style={styles.unread}>
      {line}
      <Text variant="caption" color="accent">
        Unread messages
      </Text>
      {line}
    </View>
  );
}

const styles = StyleSheet.create({
  day: { alignSelf: 'center', marginTop: 14, marginBottom: spacing.snug },
  unread: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.snug,
    marginTop: spacing.snug,
    marginBottom: 10,
  },
  line: { flex: 1, height: 1, opacity: 0.25 },
});
