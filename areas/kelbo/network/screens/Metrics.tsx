/*
 * Draws up to three tiles with the number of businesses, opportunities and relationships, each
 * leading to its page. Metrics takes the lists from the desk, the hidden panels from the
 * preferences and the layout from the window, then gives each MetricTile a plain count. The tile
 * turns that count into the shown value through the counter of its section, and looks up by itself
 * whether that section failed to load. The network tile is drawn whatever the visibility settings
 * say.
 */
import type { ReactNode } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';

import { Icon, type IconName } from '@/ui/Icon';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { type Colors, radii, spacing, useColors } from '@/ui/theme';
import { openDestination } from '../../workspace/desk';
import { useCounter, useDesk, useDeskState, usePreferences } from '../../workspace/screens/useDesk';
import type { SectionName } from '../../workspace/sections';

/**
 * Compared with the window's width after division by the font scale, not with the bare width.
 */
const narrowBelow = 330;

/** How much there is to find in Business & Networks. */
export function Metrics() {
  // The hooks run before any tile is left out, so hiding a panel does not change their order.
  const desk = useDesk();
  const { width, fontScale } = useWindowDimensions();
  const { dashboardVisibility: visible, layoutMode } = usePreferences();
  const { directoryCount, opportunities, relationships } = useDeskState((now) => now);
  // Larger text counts as less room: 390 wide at a scale of 1.3 gives 300, which is narrow, while
  // at a scale of 1 it stays 390 and the tiles stand side by side. Math.max keeps small text from
  // counting as extra room: 300 at a scale of 0.8 stays 300 instead of becoming 375.
  const isNarrow = width / Math.max(1, fontScale) < narrowBelow || layoutMode === 'list';
  // Returns a handler, so that calling open while rendering does not navigate yet.
  const open = (destination: string) => () => openDestination(desk, destination, 'bn');
  return (
    <View style={[styles.metrics, !isNarrow && styles.beside]}>
      {visible.directory && (
        <MetricTile
          section="Discover"
          count={directoryCount}
          title="Verified directory"
          subtitle="Businesses to explore"
          icon="compass-outline"
          isFeatured={!isNarrow}
          onPress={open('Discover')}
        />
      )}
      <View style={[styles.metrics, !isNarrow && visible.directory ? styles.side : styles.fill]}>
        {visible.opportunities && (
          <MetricTile
            section="Opportunities"
            count={opportunities.length}
            title="Open opportunities"
            subtitle="Commercial listings"
            icon="briefcase-outline"
            color="pending"
            onPress={open('Opportunities')}
          />
        )}
        <MetricTile
          section="Networks"
          count={relationships.length}
          title="Your network"
          subtitle="Business relationships"
          icon="people-outline"
          onPress={open('Networks')}
        />
      </View>
    </View>
  );
}

/**
 * The section decides how the count is shown and whose failure is reported; the title and subtitle
 * are wording only.
 */
interface MetricTileProps {
  section: SectionName;
  count: number;
  title: string;
  subtitle: string;
  icon: IconName;
  color?: keyof Colors;
  /** Larger than the others, with the number below the icon. */
  isFeatured?: boolean;
  /**
   * The tile does not navigate by itself; the section has no influence on where a press leads.
   */
  onPress: () => void;
}

function MetricTile({
  section,
  count,
  title,
  subtitle,
  icon,
  color = 'accent',
  isFeatured = false,
  onPress,
}: MetricTileProps) {
  const colors = useColors();
  // The same value is shown and read out in the accessibility label, so the two cannot differ.
  const value = useCounter(section)(count);
  // A failure replaces the subtitle with "Unavailable" but leaves the tile pressable, so its page
  // can still be opened.
  const hasFailed = useDeskState((now) => now.failures.includes(section));
  const words: ReactNode = (
    <View>
      <Text variant={isFeatured ? 'strong' : 'label'}>{title}</Text>
      <Text variant="caption" color="mutedText">
        {hasFailed ? 'Unavailable' : subtitle}
      </Text>
    </View>
  );
  return (
    <Touchable
      accessibilityLabel={`${title}, ${value}`}
      onPress={onPress}
      style={[styles.tile, isFeatured && styles.featured, { backgroundColor: colors.surface }]}
    >
      <View style={styles.figures}>
        <Icon name={icon} color={color} />
        {!isFeatured && <Text variant="heading">{value}</Text>}
      </View>
      {isFeatured && (
        <Text variant="display" adjustsFontSizeToFit numberOfLines={1} style={styles.figure}>
          {value}
        </Text>
      )}
      {words}
    </Touchable>
  );
}

/**
 * The featured tile and the side column share a row as 1 to 0.7, but the column never goes below
 * 152. In a row 350 wide its share would be less than that, so it keeps 152 and the featured tile
 * gets 188 after the gap of 10. The top margin "auto" pushes the large number down towards the
 * title.
 */
const styles = StyleSheet.create({
  fill: { flexGrow: 1, flexShrink: 1 },
  metrics: { gap: 10 },
  beside: { flexDirection: 'row' },
  // As wide as its titles need, so that they stay on one line.
  side: { flex: 0.7, minWidth: 152 },
  tile: {
    justifyContent: 'space-between',
    gap: spacing.small,
    minHeight: 64,
    padding: 14,
    borderRadius: radii.large,
  },
  featured: { flex: 1, minHeight: 132 },
  figures: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  figure: { marginTop: 'auto' },
});
