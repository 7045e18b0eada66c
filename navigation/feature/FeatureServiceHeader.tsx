/*
 * Draws a bar with the way back on the left, the service's name in the middle and a toggle on the
 * right, which unfolds a panel of destinations. It doesn't navigate by itself: presses go to the
 * callbacks that the parent passes in, and the only state kept here is whether the panel is open.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { Chip } from '@/ui/Chip';
import { Icon } from '@/ui/Icon';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { radii, sizes, spacing, useColors } from '@/ui/theme';
import { useIsNarrow } from '@/ui/useIsNarrow';
import type { CoreTarget } from './coreNavigation';

interface FeatureServiceHeaderProps {
  /**
   * Its length also decides the layout: on a narrow screen a name of 9 characters drops the word
   * beside the back arrow, one of 8 keeps it.
   */
  serviceName: string;
  onServices: () => void;
  /**
   * Gets a key of `CORE_ROUTES`, not a path.
   */
  onRoute: (target: CoreTarget) => void;
}

/**
 * The chips of the panel, in the order shown. The target is also the React key, so no two rows may
 * share one.
 */
const destinations: [label: string, target: CoreTarget][] = [
  ['Chat', 'comms'],
  ['Audio / Video Calls', 'calls'],
  ['Dashboard', 'dashboard'],
];

/** The header of every module, which leads back into Orvanta. */
export function FeatureServiceHeader({
  serviceName,
  onServices,
  onRoute,
}: FeatureServiceHeaderProps) {
  const colors = useColors();
  // A long name needs the room more than the word beside the arrow.
  const isNarrow = useIsNarrow() && serviceName.length > 8;
  // Folded at first, and again after a remount. Choosing a destination doesn't fold it, so the
  // panel is still open if the header stays mounted.
  const [isOpen, setOpen] = useState(false);
  return (
    <View style={{ backgroundColor: colors.bar }}>
      <View style={styles.row}>
        <Touchable accessibilityLabel="Back to Services" onPress={onServices} style={styles.side}>
          <Icon name="chevron-back" size={20} color="softText" />
          {!isNarrow && (
            <Text variant="label" color="softText" maxFontSizeMultiplier={1.2}>
              Services
            </Text>
          )}
        </Touchable>
        <Text
          variant="strong"
          numberOfLines={2}
          maxFontSizeMultiplier={1.2}
          accessibilityRole="header"
          style={styles.name}
        >
          {serviceName}
        </Text>
        <Touchable
          accessibilityLabel="Collapse service to Orvanta OS"
          aria-expanded={isOpen}
          onPress={() => setOpen(!isOpen)}
          style={styles.side}
        >
          <Icon name="layers-outline" size={18} color="accent" />
          <Text variant="label" maxFontSizeMultiplier={1.2}>
            Orvanta OS
          </Text>
          <Icon name={isOpen ? 'chevron-up' : 'chevron-down'} size={16} color="mutedText" />
        </Touchable>
      </View>
      {isOpen && (
        <View style={styles.panel}>
          <Text variant="note" color="mutedText">
            Return to Orvanta OS for chats, voice calls or video calls. Your service stays available
            in Services.
          </Text>
          <View style={styles.destinations}>
            {destinations.map(([label, target]) => (
              <Chip key={target} label={label} onPress={() => onRoute(target)} />
            ))}
          </View>
        </View>
      )}
    </View>
  );
}

/**
 * The name takes the room that both sides leave. With `minWidth: 0` it can shrink below the width
 * of its text in a browser, so a long name wraps instead of pushing the sides out.
 */
const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.tiny,
    minHeight: sizes.header,
    paddingHorizontal: spacing.small,
  },
  side: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.tiny,
    minHeight: sizes.touch,
    paddingHorizontal: spacing.small,
    borderRadius: radii.medium,
  },
  name: { flex: 1, minWidth: 0, textAlign: 'center' },
  panel: {
    gap: spacing.snug,
    paddingHorizontal: spacing.gutter,
    paddingTop: spacing.tiny,
    paddingBottom: spacing.medium,
  },
  destinations: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.small },
});
