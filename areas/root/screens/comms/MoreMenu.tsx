/*
 * Shows a list of actions in a panel near the top right corner, over a dimmed backdrop. The parent
 * owns the open state: a press on the backdrop, a system close request and the choice of an entry
 * all just call onClose, and the menu goes when the parent clears isOpen.
 */
import { Pressable, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { Icon, type IconName } from '@/ui/Icon';
import { Overlay } from '@/ui/Overlay';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { column, elevation, radii, sizes, spacing, useColors } from '@/ui/theme';

export interface MenuEntry {
  /**
   * Also the React key of the entry, so labels must differ within one menu.
   */
  label: string;
  icon: IconName;
  onPress: () => void;
}

interface MoreMenuProps {
  isOpen: boolean;
  onClose: () => void;
  entries: MenuEntry[];
}

export function MoreMenu({ isOpen, onClose, entries }: MoreMenuProps) {
  const colors = useColors();
  // The insets move the panel clear of a status bar or cutout: with a top inset of 24 it starts at
  // 24 plus the header's height.
  const { top, right } = useSafeAreaInsets();
  return (
    <Overlay
      transparent
      visible={isOpen}
      aria-label="More Chat options"
      animationType="fade"
      onRequestClose={onClose}
    >
      <Pressable
        accessibilityRole="button"
        accessibilityLabel="Close the menu"
        onPress={onClose}
        style={[StyleSheet.absoluteFill, styles.backdrop]}
      />
      <View style={styles.anchor}>
        <View
          accessibilityRole="menu"
          accessibilityViewIsModal
          style={[
            styles.panel,
            {
              top: top + sizes.header,
              right: right + spacing.snug,
              backgroundColor: colors.raised,
            },
          ]}
        >
          {entries.map(({ label, icon, onPress }) => (
            <Touchable
              key={label}
              accessibilityRole="menuitem"
              onPress={() => {
                // Closing comes first, so that the parent has been told to hide the menu before
                // the entry's action runs.
                onClose();
                onPress();
              }}
              style={styles.entry}
            >
              <Icon name={icon} size={20} color="softText" />
              <Text variant="strong">{label}</Text>
            </Touchable>
          ))}
        </View>
      </View>
    </Overlay>
  );
}

/**
 * The anchor lies over the backdrop and fills it. Its 'box-none' lets presses beside the panel
 * through; without that, they would not reach the backdrop and close the menu.
 */
const styles = StyleSheet.create({
  backdrop: { backgroundColor: 'rgba(0,0,0,0.25)' },
  anchor: { flex: 1, ...column, pointerEvents: 'box-none' },
  panel: {
    position: 'absolute',
    minWidth: 200,
    maxWidth: '80%',
    paddingVertical: spacing.small,
    borderRadius: radii.large,
    boxShadow: elevation.floating,
  },
  entry: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    minHeight: 48,
    paddingHorizontal: spacing.medium,
    paddingVertical: spacing.small,
  },
});
