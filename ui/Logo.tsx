/*
 * Draws a letter on a rounded tile, all in proportion to one size.
 */
import { StyleSheet, View } from 'react-native';

import { Text } from './Text';
import { useColors } from './theme';

interface LogoProps {
  /**
   * At 80, the corners get a radius of 20 and the letter a font size of 37.6.
   */
  size?: number;
  /** Stands on a corner. */
  isTilted?: boolean;
}

export function Logo({ size = 80, isTilted = false }: LogoProps) {
  const colors = useColors();
  // The letter turns back by the tile's 45 degrees, so it stays upright. It ignores the phone's
  // font scale, as the tile wouldn't grow with it.
  return (
    <View
      aria-hidden
      style={[
        styles.tile,
        { width: size, height: size, borderRadius: size / 4, backgroundColor: colors.accent },
        isTilted && styles.tilted,
      ]}
    >
      <Text
        allowFontScaling={false}
        color="onAccent"
        style={[
          { fontSize: size * 0.47, lineHeight: size * 0.55, fontWeight: '700' },
          isTilted && styles.upright,
        ]}
      >
        O
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  tile: { alignItems: 'center', justifyContent: 'center' },
  tilted: { transform: [{ rotate: '45deg' }] },
  upright: { transform: [{ rotate: '-45deg' }] },
});
