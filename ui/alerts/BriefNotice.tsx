import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { briefNotice } from '@/base/alerts/briefNotice';
import { photosInWork } from '@/platform/media/photosInWork';
import { Text } from '../Text';
import { elevation, radii, spacing, useColors } from '../theme';

/** Long enough to read a few words. */
const duration = 3000;

/** Shows for a moment what just worked, or that a chosen photo takes a while, above the lower bars. */
export function BriefNotice() {
  const colors = useColors();
  const shown = useStore(briefNotice, (now) => now.shown);
  const isPreparing = useStore(photosInWork, ({ count }) => count > 0);
  const text = isPreparing ? 'Preparing your photo…' : shown?.text;
  useEffect(() => {
    if (!shown) return undefined;
    const timer = setTimeout(() => briefNotice.setState({ shown: null }), duration);
    return () => clearTimeout(timer);
  }, [shown]);
  return (
    // Always there: screen readers speak what changes within it.
    <View accessibilityLiveRegion="polite" style={styles.place}>
      {text && (
        <View style={[styles.notice, { backgroundColor: colors.pressed }]}>
          <Text variant="label" style={styles.text}>
            {text}
          </Text>
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  place: {
    position: 'absolute',
    bottom: 112,
    left: spacing.gutter,
    right: spacing.gutter,
    alignItems: 'center',
    pointerEvents: 'none',
  },
  notice: {
    maxWidth: 440,
    paddingHorizontal: spacing.medium,
    paddingVertical: spacing.snug,
    borderRadius: radii.medium,
    boxShadow: elevation.floating,
  },
  text: { textAlign: 'center' },
});
