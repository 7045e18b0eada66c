/*
 * Shows the engine's capacity label as a small badge, and nothing unless the call is connected.
 */
import { StyleSheet } from 'react-native';

import { Text } from '@/ui/Text';
import { radii, spacing } from '@/ui/theme';
import { capacityLabel } from '../../engine/participants/participants';
import { glass } from '../callColors';
import { useCallEngine } from '../useCallEngine';

/** How many people are in the connected call, and how many it can have: "3/12(A)". */
export function CapacityBadge() {
  const isConnected = useCallEngine(({ callState }) => callState === 'connected');
  // Read before the early return, because hooks must run in the same order on each render.
  const label = useCallEngine(capacityLabel);
  if (!isConnected) return null;
  // "3/12(A)" splits into "3", "12" and "A)". The last part is left out of the spoken label.
  const [people, limit] = label.split(/[/(]/);
  return (
    <Text
      variant="label"
      maxFontSizeMultiplier={1.2}
      accessibilityLabel={`${people} of at most ${limit} people in the call`}
      style={styles.badge}
    >
      {label}
    </Text>
  );
}

const styles = StyleSheet.create({
  badge: {
    alignSelf: 'center',
    paddingVertical: 6,
    paddingHorizontal: spacing.snug,
    overflow: 'hidden',
    borderRadius: radii.large,
    backgroundColor: glass,
  },
});
