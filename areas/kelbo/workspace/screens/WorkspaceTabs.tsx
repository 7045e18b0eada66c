/*
 * Draws the tab bar of the workspace and the list of destinations that don't fit in it. Both take
 * their split from one hook, which divides the area's destinations into `quick` and `more` by
 * window width and font scale, so a destination moves from one to the other as these change.
 * Whether the list is open is kept as `isMoreOpen` in the desk's store, which the More tab
 * toggles. Choosing a destination goes through `openDestination` in both places.
 */
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useStore } from 'zustand';

import { Icon, type IconName } from '@/ui/Icon';
import { ListRow } from '@/ui/ListRow';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { radii, spacing, useColors } from '@/ui/theme';
import { openDestination } from '../desk';
import { runAfterRegistrationSave } from '../registrationGuard';
import { getKelboTabLayout } from '../routes';
import { destinationIcons, filled } from './destinationIcons';
import { Heading, Surface } from './kit';
import { useDesk, useDeskState } from './useDesk';

/**
 * Recomputed when the window's width, the font scale or the route changes. The bar and the list
 * must both use this hook; a split worked out separately could show a destination twice or not at
 * all.
 */
export function useTabLayout() {
  const { width, fontScale } = useWindowDimensions();
  const route = useStore(useDesk().workspace.store, (now) => now.route);
  return { route, ...getKelboTabLayout(route.area, width, fontScale) };
}

export function WorkspaceTabs() {
  const desk = useDesk();
  const colors = useColors();
  const { bottom } = useSafeAreaInsets();
  const { route, quick, more } = useTabLayout();
  const isMoreOpen = useDeskState((now) => now.isMoreOpen);
  // The current destination may have no tab of its own. The More tab is then highlighted in its
  // place, and its spoken label names the destination.
  const isBehindMore = more.includes(route.destination);
  // Opening and closing both pass through the registration guard. The new value is the opposite of
  // the one from the last render.
  const toggleMore = () =>
    runAfterRegistrationSave(desk.workspace.kelbo.registrationLeave, () =>
      desk.store.setState({ isMoreOpen: !isMoreOpen }),
    );
  // At most one tab is highlighted. While More is open the quick tabs all count as closed, even
  // the one of the current destination. The bottom padding adds 6 to the safe area, so an inset of
  // 34 gives 40.
  return (
    <View
      accessibilityRole="tablist"
      style={[
        styles.bar,
        { paddingBottom: bottom + 6, backgroundColor: colors.bar, borderColor: colors.border },
      ]}
    >
      {quick.map((destination) => (
        <Tab
          key={destination}
          id={destination}
          label={destination}
          icon={destinationIcons[destination]}
          isOpen={!isMoreOpen && destination === route.destination}
          isWide={destination === 'Opportunities'}
          onPress={() => openDestination(desk, destination)}
        />
      ))}
      {more.length > 0 && (
        <Tab
          id="more"
          label="More"
          accessibilityLabel={
            isBehindMore ? `More destinations, current: ${route.destination}` : 'More destinations'
          }
          icon={isMoreOpen ? 'close' : 'ellipsis-horizontal'}
          isOpen={isMoreOpen || isBehindMore}
          onPress={toggleMore}
        />
      )}
    </View>
  );
}

interface TabProps {
  /**
   * Used only for the `testID`: 'more' becomes `kelbo-tab-more`.
   */
  id: string;
  label: string;
  /**
   * What screen readers say where the visible label is too short. Falls back to `label`.
   */
  accessibilityLabel?: string;
  icon: IconName;
  isOpen: boolean;
  /**
   * Gives the tab a larger share of the bar, for a label that needs more room.
   */
  isWide?: boolean;
  onPress: () => void;
}

/**
 * The highlight is shown by color, a heavier label and a filled icon. `filled` only removes
 * '-outline', so the More tab's 'close' and 'ellipsis-horizontal' come out unchanged.
 */
function Tab({ id, label, accessibilityLabel = label, icon, isOpen, isWide, onPress }: TabProps) {
  const colors = useColors();
  const color = isOpen ? 'accent' : 'idleTab';
  return (
    <Touchable
      accessibilityRole="tab"
      accessibilityLabel={accessibilityLabel}
      aria-selected={isOpen}
      testID={`kelbo-tab-${id}`}
      onPress={onPress}
      style={[styles.tab, isWide && styles.wide, isOpen && { backgroundColor: colors.accentSoft }]}
    >
      <Icon name={isOpen ? filled(icon) : icon} size={20} color={color} />
      <Text
        variant="caption"
        color={color}
        numberOfLines={1}
        maxFontSizeMultiplier={1.2}
        style={[styles.label, isOpen && styles.openLabel]}
      >
        {label}
      </Text>
    </Touchable>
  );
}

/** The destinations that the tab bar has no room for. */
export function MoreDestinations() {
  const desk = useDesk();
  // The current destination is marked with a checkmark in place of the chevron, but its row can
  // still be pressed and calls `openDestination` like the others.
  const { route, more } = useTabLayout();
  return (
    <View testID="kelbo-more-destinations" style={styles.more}>
      <Heading title="More destinations" />
      <Surface>
        {more.map((destination, index) => (
          <View key={destination} testID={`kelbo-more-${destination}`}>
            <ListRow
              inset
              separator={index > 0}
              title={destination}
              leading={<Icon name={destinationIcons[destination]} color="accent" />}
              chevron={destination !== route.destination}
              trailing={
                destination === route.destination && (
                  <Icon name="checkmark" size={18} color="accent" />
                )
              }
              onPress={() => openDestination(desk, destination)}
            />
          </View>
        ))}
      </Surface>
    </View>
  );
}

/**
 * The tabs share the width by their `flex` values. A wide tab beside four others gets 1.25 of 5.25
 * parts, about 24%, and each of the others about 19%.
 */
const styles = StyleSheet.create({
  bar: { flexDirection: 'row', gap: 2, paddingTop: 6, paddingHorizontal: 6, borderTopWidth: 1 },
  tab: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 3,
    minHeight: 48,
    borderRadius: radii.tile,
  },
  wide: { flex: 1.25 },
  label: { fontSize: 9, lineHeight: 12, fontWeight: '500', letterSpacing: 0.3 },
  openLabel: { fontWeight: '700' },
  more: { gap: spacing.medium },
});
