/*
 * Draws a bar of tabs at the lower edge and marks the open one, which the parent holds. layOut
 * turns the number of tabs and the width of the window into a tab width, and into how many tabs
 * may stand before the open one. An effect scrolls by these two numbers whenever the open tab or
 * the layout changes, so a press reaches the scroller only after the parent has passed the new
 * value.
 */
import { useEffect, useRef } from 'react';
import { ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { translucent } from '../colors';
import { DoublePressShield } from '../DoublePressShield';
import { Icon, type IconName } from '../Icon';
import { Text } from '../Text';
import { Touchable } from '../Touchable';
import { type Colors, radii, spacing, useColors } from '../theme';

interface ModuleTab<Value extends string> {
  value: Value;
  label: string;
  icon: IconName;
  /** While it is open. */
  openIcon?: IconName;
}

interface ModuleTabsProps<Value extends string> {
  tabs: readonly ModuleTab<Value>[];
  open: Value;
  onOpen: (value: Value) => void;
  color?: keyof Colors;
}

const usualWidth = 70;
const leastWidth = 58;
/**
 * The gap and the padding serve both layOut and the styles. If they differed, the last tab would
 * no longer be cut in half.
 */
const gap = 4;
const padding = 6;

/** All are in sight, or the last one that is in sight is cut in half: more follow. */
function layOut(count: number, width: number): { tabWidth: number; before: number } {
  // One gap is added because there is one fewer than there are tabs, so that each tab can count
  // with a gap of its own.
  const room = width - 2 * padding + gap;
  if (room / count >= leastWidth + gap) {
    // With a width of 360 and five tabs, room is 352 and each tab gets 66.4. Six tabs would get
    // less than 58 each, so they scroll.
    return { tabWidth: Math.min(usualWidth, room / count - gap), before: count };
  }
  // Rounds to a whole number and a half. For 360 that is 354 / 74, about 4.78, which becomes 4.5.
  // Only the left padding counts, as the row runs off the right edge.
  const shown = Math.round((width - padding) / (usualWidth + gap) - 0.5) + 0.5;
  // At 4.5 tabs in sight each is about 74.7 wide, so here they may exceed the usual width. Two
  // stand before the open one.
  return { tabWidth: (width - padding) / shown - gap, before: Math.floor(shown / 2) };
}

/** The places of a module, at the lower edge. More than fit scroll; fewer share the width. */
export function ModuleTabs<Value extends string>({
  tabs,
  open,
  onOpen,
  color = 'accent',
}: ModuleTabsProps<Value>) {
  const colors = useColors();
  const { bottom } = useSafeAreaInsets();
  const { width } = useWindowDimensions();
  const { tabWidth, before } = layOut(tabs.length, width);
  const scroller = useRef<ScrollView>(null);
  const openIndex = tabs.findIndex(({ value }) => value === open);
  useEffect(() => {
    // The fifth of six tabs, index 4, scrolls by two tabs and their gaps. Where all fit, before is
    // the number of tabs, so this stays at 0, as it does if no tab is open.
    scroller.current?.scrollTo({ x: Math.max(0, openIndex - before) * (tabWidth + gap) });
  }, [openIndex, tabWidth, before]);
  return (
    <View
      style={[
        styles.bar,
        { paddingBottom: bottom, backgroundColor: colors.bar, borderColor: colors.border },
      ]}
    >
      <ScrollView
        ref={scroller}
        horizontal
        accessibilityRole="tablist"
        keyboardShouldPersistTaps="handled"
        showsHorizontalScrollIndicator={false}
        contentContainerStyle={styles.tabs}
      >
        {tabs.map(({ value, label, icon, openIcon }) => {
          const isOpen = value === open;
          return (
            <Touchable
              key={value}
              accessibilityRole="tab"
              aria-selected={isOpen}
              onPress={() => onOpen(value)}
              style={[
                styles.tab,
                { width: tabWidth },
                isOpen && { backgroundColor: translucent(colors[color], 0.1) },
              ]}
            >
              <Icon
                name={(isOpen && openIcon) || icon}
                size={20}
                color={isOpen ? color : 'idleTab'}
              />
              <Text
                variant="caption"
                color={isOpen ? color : 'idleTab'}
                numberOfLines={1}
                maxFontSizeMultiplier={1.1}
                style={[styles.label, isOpen && styles.openLabel]}
              >
                {label}
              </Text>
            </Touchable>
          );
        })}
      </ScrollView>
      {/* The bar moves the open tab away from under the finger. */}
      {before < tabs.length && <DoublePressShield page={open} />}
    </View>
  );
}

/**
 * If the tabs don't fill the bar, flexGrow stretches the row to its full width, and the space left
 * over is spread around them.
 */
const styles = StyleSheet.create({
  bar: { borderTopWidth: 1 },
  tabs: {
    flexGrow: 1,
    justifyContent: 'space-evenly',
    gap,
    paddingVertical: 6,
    paddingHorizontal: padding,
  },
  tab: {
    alignItems: 'center',
    justifyContent: 'center',
    gap: 3,
    minHeight: 48,
    paddingVertical: spacing.tiny,
    borderRadius: radii.tile,
  },
  label: { fontSize: 9, lineHeight: 12, fontWeight: '500', letterSpacing: 0.3 },
  openLabel: { fontWeight: '700' },
});
