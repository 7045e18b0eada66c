/*
 * Draws the row of tabs that chooses which tools the editor shows. A press writes toolTab to the
 * shared studio state, and the marked tab is read back from there, so a change made elsewhere,
 * such as by the guide, shows here as well.
 */
import { StyleSheet, View } from 'react-native';

import { Icon, type IconName } from '@/ui/Icon';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { radii, sizes, useColors } from '@/ui/theme';
import type { ToolTab } from '../../studio/studio';
import { useStudio, useStudioState } from '../studioContext';

/**
 * Listed in the order in which they stand on screen. The type rejects a misspelt tab but does not
 * notice one that is left out.
 */
const tabs: { tab: ToolTab; label: string; icon: IconName }[] = [
  { tab: 'layout', label: 'Layout', icon: 'move-outline' },
  { tab: 'elements', label: 'Elements', icon: 'shapes-outline' },
  { tab: 'typography', label: 'Typography', icon: 'text' },
  { tab: 'colour', label: 'Colour', icon: 'color-fill-outline' },
  { tab: 'background', label: 'Background', icon: 'image-outline' },
  { tab: 'preview', label: 'Preview', icon: 'eye-outline' },
];

export function ToolTabs() {
  const studio = useStudio();
  const colors = useColors();
  const selected = useStudioState((state) => state.toolTab);
  return (
    <View
      accessibilityRole="tablist"
      style={[styles.bar, { backgroundColor: colors.bar, borderColor: colors.border }]}
    >
      {tabs.map(({ tab, label, icon }) => {
        // Sets the colours and aria-selected alike, so what is seen and what is read aloud agree.
        const isSelected = tab === selected;
        return (
          <Touchable
            key={tab}
            accessibilityRole="tab"
            accessibilityLabel={label}
            aria-selected={isSelected}
            onPress={() => studio.store.setState({ toolTab: tab })}
            style={[styles.tab, isSelected && { backgroundColor: colors.pressed }]}
          >
            <Icon name={icon} size={20} color={isSelected ? 'accent' : 'mutedText'} />
            <Text
              variant="caption"
              color={isSelected ? 'text' : 'mutedText'}
              numberOfLines={1}
              maxFontSizeMultiplier={1.1}
              style={styles.label}
            >
              {label}
            </Text>
          </Touchable>
        );
      })}
    </View>
  );
}

/**
 * Tabs start from the width of their content and share what is left, so a long label gets a wider
 * tab. The fixed line height leaves little room for larger type, which is why the labels limit
 * their font scaling.
 */
const styles = StyleSheet.create({
  bar: { flexDirection: 'row', minHeight: sizes.tabBar, padding: 4, borderTopWidth: 1 },
  tab: {
    flexGrow: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 2,
    paddingHorizontal: 2,
    borderRadius: radii.tile,
  },
  label: { fontSize: 10, lineHeight: 14 },
});
