import { useEffect, useRef } from 'react';
import { ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { translucent } from '../colors';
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

const tabWidth = 70;
const gap = 4;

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
  const scroller = useRef<ScrollView>(null);
  const openIndex = tabs.findIndex(({ value }) => value === open);
  useEffect(() => {
    const middle = openIndex * (tabWidth + gap) + tabWidth / 2;
    scroller.current?.scrollTo({ x: Math.max(0, middle - width / 2) });
  }, [openIndex, width]);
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
              style={[styles.tab, isOpen && { backgroundColor: translucent(colors[color], 0.1) }]}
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
                maxFontSizeMultiplier={1.2}
                style={[styles.label, isOpen && styles.openLabel]}
              >
                {label}
              </Text>
            </Touchable>
          );
        })}
      </ScrollView>
    </View>
  );
}

const styles = StyleSheet.create({
  bar: { borderTopWidth: 1 },
  tabs: {
    flexGrow: 1,
    justifyContent: 'space-evenly',
    gap,
    paddingVertical: 6,
    paddingHorizontal: 6,
  },
  tab: {
    alignItems: 'center',
    justifyContent: 'center',
    gap: 3,
    width: tabWidth,
    minHeight: 48,
    paddingVertical: spacing.tiny,
    borderRadius: radii.tile,
  },
  label: { fontSize: 9, lineHeight: 12, fontWeight: '500', letterSpacing: 0.3 },
  openLabel: { fontWeight: '700' },
});
