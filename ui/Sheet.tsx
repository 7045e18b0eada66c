import { createContext, type ReactNode, useState } from 'react';
import { Animated, ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { IconButton } from './IconButton';
import { KeyboardSpace } from './KeyboardSpace';
import { Overlay } from './Overlay';
import { Text } from './Text';
import { column, elevation, radii, spacing, useColors } from './theme';
import { useSheetMotion } from './useSheetMotion';

/** What has the colour of a sheet can't be seen on one. */
export const IsOnSheet = createContext(false);

interface SheetProps {
  visible: boolean;
  title: string;
  /** The cross, the back action, a pull down or a press beside the sheet. */
  onClose: () => void;
  /** For screen readers, on the cross. */
  closeLabel?: string;
  /** Off for sheets with a list, which scrolls itself and reaches the lower edge. */
  scrolls?: boolean;
  /** Off for rows from edge to edge. */
  padded?: boolean;
  children: ReactNode;
}

export function Sheet({ visible, ...others }: SheetProps) {
  // Stays mounted until it has slid out.
  const [isMounted, setMounted] = useState(visible);
  if (visible && !isMounted) setMounted(true);
  if (!isMounted) return null;
  return (
    <Overlay
      transparent
      visible
      aria-label={others.title}
      animationType="none"
      onRequestClose={others.onClose}
    >
      <IsOnSheet value={true}>
        <SlidingSheet isOpen={visible} onGone={() => setMounted(false)} {...others} />
      </IsOnSheet>
    </Overlay>
  );
}

interface SlidingSheetProps extends Omit<SheetProps, 'visible'> {
  isOpen: boolean;
  onGone: () => void;
}

function SlidingSheet({
  isOpen,
  onGone,
  title,
  onClose,
  closeLabel = 'Close',
  scrolls = true,
  padded = true,
  children,
}: SlidingSheetProps) {
  const colors = useColors();
  const { bottom } = useSafeAreaInsets();
  const { scrimStyle, sheetStyle, pullHandlers, setHeight } = useSheetMotion({
    isOpen,
    onClose,
    onGone,
  });
  return (
    <KeyboardSpace style={styles.screen}>
      <Animated.View
        style={[StyleSheet.absoluteFill, { backgroundColor: colors.scrim }, scrimStyle]}
      >
        {/* Not a button, so that it can't take the focus. */}
        <View
          onStartShouldSetResponder={() => true}
          onResponderRelease={onClose}
          style={styles.fill}
        />
      </Animated.View>
      <Animated.View
        accessibilityViewIsModal
        onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}
        style={[styles.sheet, { backgroundColor: colors.surface }, sheetStyle]}
      >
        <View {...pullHandlers}>
          <View style={[styles.handle, { backgroundColor: colors.outline }]} />
          <View style={styles.header}>
            {/* In browsers, selecting text would end the pull. */}
            <Text variant="heading" numberOfLines={2} selectable={false} style={styles.fill}>
              {title}
            </Text>
            <IconButton icon="close" label={closeLabel} size={22} onPress={onClose} />
          </View>
        </View>
        {scrolls ? (
          <ScrollView
            keyboardShouldPersistTaps="handled"
            contentContainerStyle={[
              padded && styles.padded,
              { paddingBottom: bottom + spacing.medium },
            ]}
          >
            {children}
          </ScrollView>
        ) : (
          <View style={[styles.shrink, padded && styles.padded, { paddingBottom: bottom }]}>
            {children}
          </View>
        )}
      </Animated.View>
    </KeyboardSpace>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, justifyContent: 'flex-end' },
  fill: { flex: 1 },
  shrink: { flexShrink: 1 },
  sheet: {
    ...column,
    maxHeight: '90%',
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
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: 48,
    paddingLeft: spacing.gutter,
    paddingRight: 10,
  },
  padded: { gap: spacing.snug, paddingHorizontal: spacing.gutter },
});
