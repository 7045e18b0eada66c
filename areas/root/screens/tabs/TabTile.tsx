/*
 * Draws one tab as a single tile of icon, badge and label, all styled from isOpen: an open tab
 * gets its own colour, a filled icon and a tint, a closed one the idle colour and an outline.
 */
import type { ReactNode } from 'react';
import { Dimensions, StyleSheet, View } from 'react-native';

import { translucent } from '@/ui/colors';
import { Icon, type IconName } from '@/ui/Icon';
import { Text } from '@/ui/Text';
import { type Colors, darkColors, radii } from '@/ui/theme';

export interface TabLook {
  label: string;
  /** The filled icon; its outline has the same name with "-outline". */
  icon: IconName;
  color: keyof Colors;
}

interface TabTileProps extends TabLook {
  isOpen: boolean;
  /** At the icon's corner. */
  badge?: ReactNode;
}

/**
 * A quarter of the window less 8: a width of 400 gives 400 / 4 - 8 = 92. A fifth visible tab would
 * need another divisor.
 */
const width = Dimensions.get('window').width / 4 - 8;

/**
 * The outline's name is put together and cast, so the compiler does not notice an icon that lacks
 * one.
 */
export function TabTile({ label, icon, color, isOpen, badge }: TabTileProps) {
  const shown = isOpen ? color : 'idleTab';
  const fill = isOpen ? translucent(darkColors[color], 0.1) : undefined;
  return (
    <View style={[styles.tile, { backgroundColor: fill }]}>
      <View>
        <Icon name={isOpen ? icon : (`${icon}-outline` as IconName)} size={20} color={shown} />
        <View style={styles.badge}>{badge}</View>
      </View>
      <Text
        numberOfLines={1}
        maxFontSizeMultiplier={1.2}
        color={shown}
        style={[styles.label, { fontWeight: isOpen ? '700' : '500' }]}
      >
        {label}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  tile: {
    alignItems: 'center',
    justifyContent: 'center',
    gap: 3,
    width,
    // A browser's window may have become narrower since.
    maxWidth: '100%',
    paddingVertical: 7,
    borderRadius: radii.tile,
  },
  badge: { position: 'absolute', left: 11, top: -7 },
  label: { fontSize: 9, lineHeight: 11, letterSpacing: 0.5 },
});
