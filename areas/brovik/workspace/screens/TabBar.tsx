import { useEffect, useRef } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { translucent } from '@/ui/colors';
import { Icon, type IconName } from '@/ui/Icon';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { radii, sizes, useColors } from '@/ui/theme';
import { frame, pressTab } from '../frame';
import { type BrovikTab, invoiceTabs, tabsOf } from '../tabs';
import { useSlice, useWorkspace } from './useWorkspace';

const tabWidth = 70;
const gap = 4;

export function TabBar() {
  const colors = useColors();
  const { bottom } = useSafeAreaInsets();
  const scroller = useRef<ScrollView>(null);
  const mode = useSlice(frame, (now) => now.workspaceMode);
  const activeTab = useSlice(frame, (now) => now.activeTab);
  const isInvoiceBar = mode === 'business' && activeTab === 'invoices';
  const tabs = isInvoiceBar ? invoiceTabs : tabsOf(mode);
  const place = tabs.findIndex(({ key }) => key === activeTab);

  // Shows a part of the tab before, so that people see that there is one.
  useEffect(() => {
    scroller.current?.scrollTo({ x: (place - 1.5) * (tabWidth + gap), animated: false });
  }, [place]);

  const items = tabs.map((tab) => (
    <TabItem key={tab.key} tab={tab} isOpen={tab.key === activeTab} isViolet={isInvoiceBar} />
  ));
  return (
    <View
      accessibilityRole="tablist"
      style={{ paddingBottom: bottom, backgroundColor: colors.bar }}
    >
      <View style={[styles.line, { backgroundColor: translucent(colors.accent, 0.08) }]} />
      {isInvoiceBar ? (
        <View style={[styles.tabs, styles.even]}>{items}</View>
      ) : (
        <ScrollView
          ref={scroller}
          horizontal
          showsHorizontalScrollIndicator={false}
          contentContainerStyle={styles.tabs}
        >
          {items}
        </ScrollView>
      )}
    </View>
  );
}

interface TabItemProps {
  tab: BrovikTab;
  isOpen: boolean;
  isViolet: boolean;
}

function TabItem({ tab: { key, label, icon }, isOpen, isViolet }: TabItemProps) {
  const workspace = useWorkspace();
  const colors = useColors();
  const highlight = isViolet ? 'services' : 'accent';
  const color = isOpen ? highlight : 'idleTab';
  return (
    <Touchable
      accessibilityRole="tab"
      accessibilityLabel={label}
      aria-selected={isOpen}
      onPress={() => pressTab(workspace, key)}
      style={[styles.tab, isOpen && { backgroundColor: translucent(colors[highlight], 0.1) }]}
    >
      <Icon name={(isOpen ? icon : `${icon}-outline`) as IconName} size={20} color={color} />
      <Text
        numberOfLines={1}
        maxFontSizeMultiplier={1.2}
        color={color}
        style={[styles.label, isOpen && styles.open]}
      >
        {label}
      </Text>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  line: { height: 1 },
  tabs: { gap, minHeight: sizes.tabBar, paddingHorizontal: 6, paddingVertical: 6 },
  even: { flexDirection: 'row', justifyContent: 'space-evenly' },
  tab: {
    alignItems: 'center',
    justifyContent: 'center',
    gap: 3,
    width: tabWidth,
    minHeight: 48,
    borderRadius: radii.tile,
  },
  label: { fontSize: 9, lineHeight: 12, fontWeight: '500', letterSpacing: 0.3 },
  open: { fontWeight: '700' },
});
