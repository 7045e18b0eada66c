/*
 * Lays out a row of three parts: whatever the parent passes as left, the logo with the name, and a
 * badge. Logo, name and badge are hidden from screen readers, which therefore find only the left
 * part.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { Icon, type IconName } from '@/ui/Icon';
import { Logo } from '@/ui/Logo';
import { Text } from '@/ui/Text';
import { darkColors, radii, sizes } from '@/ui/theme';

/** The upper edge of a call without a video. */
export const CallBrand = ({ left }: { left: ReactNode }) => (
  <View style={styles.brand}>
    {left}
    <View aria-hidden style={styles.name}>
      <Logo isTilted size={22} />
      <Text variant="strong">Orvanta</Text>
    </View>
    <BrandBadge icon="shield-checkmark-outline" />
  </View>
);

/** Only decorates. */
export const BrandBadge = ({ icon }: { icon: IconName }) => (
  <View aria-hidden style={styles.badge}>
    <Icon name={icon} size={20} color="mutedText" />
  </View>
);

/**
 * The free width is split evenly between the parts, so the name is centred only if the left part
 * is as wide as the badge, sizes.touch.
 */
const styles = StyleSheet.create({
  brand: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  name: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  badge: {
    width: sizes.touch,
    height: sizes.touch,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radii.round,
    backgroundColor: darkColors.surface,
  },
});
