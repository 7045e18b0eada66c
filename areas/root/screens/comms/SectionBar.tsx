/*
 * Draws a row of tabs for the sections of the chat area and marks the selected one by colour,
 * filled icon, bolder label and a line below. It holds no state: the parent passes the selected
 * section and learns of a press through onSelect.
 */
import { StyleSheet, View } from 'react-native';

import { CALLS_ENABLED } from '@/config/calls';
import { translucent } from '@/ui/colors';
import { Icon, type IconName } from '@/ui/Icon';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { radii, spacing, useColors } from '@/ui/theme';

export type Section = 'messages' | 'calls' | 'contacts';

interface SectionTab {
  section: Section;
  label: string;
  icon: IconName;
  openIcon: IconName;
}

/**
 * Stands apart from the list so that it can be left out as a whole.
 */
const callsTab: SectionTab = {
  section: 'calls',
  label: 'Calls',
  icon: 'call-outline',
  openIcon: 'call',
};

/**
 * Evaluated once, when the module loads. Without calls the spread adds nothing and two tabs share
 * the width equally; with calls there are three, with calls in the middle.
 */
const tabs: SectionTab[] = [
  {
    section: 'messages',
    label: 'Messages',
    icon: 'chatbubbles-outline',
    openIcon: 'chatbubbles',
  },
  ...(CALLS_ENABLED ? [callsTab] : []),
  { section: 'contacts', label: 'Contacts', icon: 'people-outline', openIcon: 'people' },
];

interface SectionBarProps {
  selected: Section;
  /**
   * Also called for a press on the tab that is already selected, so the handler must cope with a
   * repeat.
   */
  onSelect: (section: Section) => void;
}

export function SectionBar({ selected, onSelect }: SectionBarProps) {
  const colors = useColors();
  return (
    <View accessibilityRole="tablist" style={styles.bar}>
      {tabs.map(({ section, label, icon, openIcon }) => {
        // If selected is 'calls' while calls are disabled, no tab matches and none is marked.
        const isOpen = section === selected;
        const color = isOpen ? 'accent' : 'mutedText';
        return (
          <Touchable
            key={section}
            accessibilityRole="tab"
            aria-selected={isOpen}
            onPress={() => onSelect(section)}
            style={[styles.tab, isOpen && { backgroundColor: translucent(colors.accent, 0.06) }]}
          >
            <Icon name={isOpen ? openIcon : icon} size={20} color={color} />
            <Text
              variant="caption"
              color={color}
              numberOfLines={1}
              maxFontSizeMultiplier={1.2}
              style={isOpen ? styles.openLabel : styles.label}
            >
              {label}
            </Text>
            {isOpen && <View style={[styles.mark, { backgroundColor: colors.accent }]} />}
          </Touchable>
        );
      })}
    </View>
  );
}

/**
 * The mark is positioned absolutely, so its appearance takes no space in the column and does not
 * push the icon and label up.
 */
const styles = StyleSheet.create({
  bar: { flexDirection: 'row', marginHorizontal: spacing.gutter },
  tab: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 3,
    minHeight: 54,
    borderRadius: radii.medium,
  },
  label: { fontWeight: '500' },
  openLabel: { fontWeight: '700' },
  mark: { position: 'absolute', bottom: 0, width: 28, height: 2, borderRadius: 1 },
});
