/*
 * Draws a round icon for a call, with a symbol and a colour for missed, outgoing or incoming. The
 * same colour fills the disc faintly behind the symbol.
 */
import { StyleSheet, View } from 'react-native';

import type { CallRecord } from '@/contract/calls';
import { translucent } from '@/ui/colors';
import { Icon } from '@/ui/Icon';
import { radii, useColors } from '@/ui/theme';
import { directionOf, isMissed } from '../../recent/callGroups';

/**
 * The keys must cover every result of directionOf, and the literal types let each colour name
 * index the theme's colours.
 */
const looks = {
  missed: { icon: 'close', color: 'danger' },
  outgoing: { icon: 'arrow-up', color: 'accent' },
  incoming: { icon: 'arrow-down', color: 'services' },
} as const;

interface CallIconProps {
  owner: string;
  call: CallRecord;
  /** Set where it stands for several calls, and any of them was missed. */
  isRed?: boolean;
  size?: number;
}

/** Whether the call went in or out, or nobody answered. */
export function CallIcon({ owner, call, isRed = isMissed(owner, call), size = 46 }: CallIconProps) {
  const colors = useColors();
  // A set isRed overrides the direction, so a group with a missed call looks missed even if its
  // newest call was outgoing.
  const { icon, color } = looks[isRed ? 'missed' : directionOf(owner, call)];
  return (
    <View
      style={[
        styles.disc,
        { width: size, height: size, backgroundColor: translucent(colors[color], 0.12) },
      ]}
    >
      <Icon name={icon} size={size / 2} color={color} />
    </View>
  );
}

const styles = StyleSheet.create({
  disc: { alignItems: 'center', justifyContent: 'center', borderRadius: radii.round },
});
