import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { radii, spacing, useColors } from '@/ui/theme';

const dots = [0, 1, 2];
const stepTime = 400;

export function TypingIndicator() {
  const colors = useColors();
  const [lit, setLit] = useState(0);
  useEffect(() => {
    const timer = setInterval(() => setLit((dot) => (dot + 1) % dots.length), stepTime);
    return () => clearInterval(timer);
  }, []);
  return (
    <View
      role="img"
      aria-label="typing"
      style={[styles.bubble, { backgroundColor: colors.bubble }]}
    >
      {dots.map((dot) => (
        <View
          key={dot}
          style={[
            styles.dot,
            { backgroundColor: dot === lit ? colors.accent : colors.mutedText },
            dot !== lit && styles.faint,
          ]}
        />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  bubble: {
    flexDirection: 'row',
    alignSelf: 'flex-start',
    gap: 5,
    marginTop: 10,
    marginHorizontal: spacing.snug,
    paddingVertical: 13,
    paddingHorizontal: 14,
    borderRadius: radii.bubble,
    borderBottomLeftRadius: 6,
  },
  dot: { width: 7, height: 7, borderRadius: 4 },
  faint: { opacity: 0.5 },
});
