import { StyleSheet, View } from 'react-native';

import { translucent } from './colors';
import { Icon, type IconName } from './Icon';
import { type Colors, tints, useColors } from './theme';

interface IconTileProps {
  icon: IconName;
  tint?: keyof typeof tints;
  /** In place of a tint, for a place that has a colour of its own. */
  color?: keyof Colors;
  size?: number;
  /** A circle instead of a rounded square. */
  round?: boolean;
}

export function IconTile({
  icon,
  tint = 'mint',
  color: place,
  size = 38,
  round = false,
}: IconTileProps) {
  const colors = useColors();
  const color = place ? colors[place] : tints[tint];
  return (
    <View
      style={[
        styles.tile,
        { width: size, height: size, backgroundColor: translucent(color, 0.12) },
        round && { borderRadius: size / 2 },
      ]}
    >
      <Icon name={icon} size={size > 40 ? 24 : 22} style={{ color }} />
    </View>
  );
}

const styles = StyleSheet.create({
  tile: { flexShrink: 0, alignItems: 'center', justifyContent: 'center', borderRadius: 12 },
});
