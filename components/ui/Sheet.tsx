/*
 * Draws a titled panel at the bottom edge of the window, above a coloured backdrop, in a
 * transparent modal. It keeps no open state of its own: each way of closing just calls the parent,
 * and the sheet stays until the parent passes visible as false. The header stays in place while
 * the children scroll below it.
 */
import type { ReactNode } from 'react';
import { Modal, Pressable, ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { IconButton } from './IconButton';
import { Text } from './Text';
import { elevation, radii, spacing, useColors } from './theme';

interface SheetProps {
  visible: boolean;
  title: string;
  /** Runs for the cross, the back action and a press beside the sheet. */
  onClose: () => void;
  children: ReactNode;
}

/**
 * The backdrop comes before the panel, so the panel is drawn over it and a press on the panel does
 * not reach the backdrop and close the sheet.
 */
export function Sheet({ visible, title, onClose, children }: SheetProps) {
  const colors = useColors();
  // Added to the padding inside the scrolled content, so that the last row can be scrolled clear
  // of the system's bottom bar.
  const { bottom } = useSafeAreaInsets();
  return (
    <Modal transparent visible={visible} animationType="fade" onRequestClose={onClose}>
      <Pressable
        accessibilityLabel="Close"
        style={[StyleSheet.absoluteFill, { backgroundColor: colors.scrim }]}
        onPress={onClose}
      />
      <View style={[styles.sheet, { backgroundColor: colors.surface }]}>
        <View style={[styles.handle, { backgroundColor: colors.outline }]} />
        <View style={styles.header}>
          <Text variant="heading" numberOfLines={2} style={styles.title}>
            {title}
          </Text>
          <IconButton icon="close" label="Close" size={22} onPress={onClose} />
        </View>
        <ScrollView
          keyboardShouldPersistTaps="handled"
          contentContainerStyle={{ paddingBottom: bottom + spacing.medium }}
        >
          {children}
        </ScrollView>
      </View>
    </Modal>
  );
}

/**
 * The automatic top margin takes up the free height and so pushes the sheet down; the 90% limit
 * leaves at least a tenth of the height where the backdrop can be pressed.
 */
const styles = StyleSheet.create({
  sheet: {
    maxHeight: '90%',
    marginTop: 'auto',
    paddingHorizontal: spacing.gutter,
    borderTopLeftRadius: radii.sheet,
    borderTopRightRadius: radii.sheet,
    boxShadow: elevation.sheet,
  },
  handle: {
    alignSelf: 'center',
    width: 36,
    height: 4,
    marginTop: 10,
    marginBottom: 6,
    borderRadius: 2,
  },
  header: { flexDirection: 'row', alignItems: 'center', minHeight: 48, marginRight: -10 },
  title: { flex: 1 },
});
