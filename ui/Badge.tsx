/*
 * Draws a small one-line pill with an optional icon before its label. The tone picks a pair of
 * theme colour keys, and the icon and the text share the second. The keys become real colours only
 * while drawing, through `useColors`.
 */
import { StyleSheet, View } from 'react-native';

import { Icon, type IconName } from './Icon';
import { Text } from './Text';
import { type Colors, radii, spacing, useColors } from './theme';

interface BadgeProps {
  label: string;
  tone?: keyof typeof tones;
  icon?: IconName;
}

interface Tone {
  fill: keyof Colors;
  label: keyof Colors;
}

/**
 * `satisfies` checks each pair but keeps the literal keys, so the `tone` prop takes exactly these
 * names, and an entry added here is accepted there at once.
 */
const tones = {
  neutral: { fill: 'raised', label: 'softText' },
  accent: { fill: 'accentSoft', label: 'accent' },
  warning: { fill: 'warningSoft', label: 'warning' },
  danger: { fill: 'dangerSoft', label: 'dangerText' },
} satisfies Record<string, Tone>;

/** A short word for a state, such as "New" or "Paid". */
export function Badge({ label, tone = 'neutral', icon }: BadgeProps) {
  const colors = useColors();
  const { fill, label: color } = tones[tone];
  return (
    <View style={[styles.badge, { backgroundColor: colors[fill] }]}>
      {icon && <Icon name={icon} size={11} color={color} />}
      <Text variant="caption" color={color} numberOfLines={1} style={styles.label}>
        {label}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  badge: {
    flexDirection: 'row',
    flexShrink: 0,
    alignItems: 'center',
    alignSelf: 'center',
    gap: spacing.tiny,
    minHeight: 22,
    paddingHorizontal: spacing.small,
    borderRadius: radii.small,
  },
  label: { fontSize: 11, fontWeight: '500', letterSpacing: 0.4 },
});
