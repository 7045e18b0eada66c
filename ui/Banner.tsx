/*
 * Draws a full message on a raised surface with an icon in front. The kind decides the icon and
 * its colour, while the surface and the text look the same for each kind. The live region and the
 * alert role let screen readers announce it without a move of the focus.
 */
import { StyleSheet, View } from 'react-native';

import { Icon, type IconName } from './Icon';
import { Text } from './Text';
import { type Colors, radii, spacing, useColors } from './theme';

interface BannerProps {
  message: string;
  kind?: keyof typeof kinds;
}

/**
 * Warning and error share one icon, so only its colour tells them apart: the message itself has to
 * make the difference clear.
 */
const kinds = {
  success: { icon: 'checkmark-circle', color: 'accent' },
  info: { icon: 'information-circle', color: 'softText' },
  warning: { icon: 'alert-circle', color: 'warning' },
  error: { icon: 'alert-circle', color: 'dangerText' },
} satisfies Record<string, { icon: IconName; color: keyof Colors }>;

/** Says what just happened, next to the content it is about. */
export function Banner({ message, kind = 'success' }: BannerProps) {
  const colors = useColors();
  const { icon, color } = kinds[kind];
  return (
    <View
      accessibilityLiveRegion="polite"
      accessibilityRole="alert"
      style={[styles.banner, { backgroundColor: colors.raised }]}
    >
      <Icon name={icon} size={20} color={color} />
      <Text variant="label" style={styles.message}>
        {message}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  banner: {
    flexDirection: 'row',
    // Beside the first line of a long message.
    alignItems: 'flex-start',
    gap: spacing.small,
    paddingHorizontal: 14,
    paddingVertical: spacing.snug,
    borderRadius: radii.large,
  },
  message: { flex: 1 },
});
