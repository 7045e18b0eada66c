import { Image } from 'expo-image';
import { Pressable, StyleSheet } from 'react-native';

import { usePhoneInsets } from './ClearAbove';
import { Overlay } from './Overlay';
import { Text } from './Text';
import { spacing } from './theme';

interface PictureViewerProps {
  address: string;
  /** For screen readers. */
  label?: string;
  onClose: () => void;
}

/** Shows a picture as large as the screen. A press anywhere closes it. */
export function PictureViewer({ address, label = 'Image', onClose }: PictureViewerProps) {
  const { top, bottom } = usePhoneInsets();
  return (
    <Overlay transparent animationType="fade" aria-label={label} onRequestClose={onClose}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel="Close image preview"
        onPress={onClose}
        style={[styles.viewer, { paddingTop: top, paddingBottom: bottom + spacing.medium }]}
      >
        <Image source={address} contentFit="contain" style={styles.full} />
        <Text variant="label" style={styles.close}>
          Close image
        </Text>
      </Pressable>
    </Overlay>
  );
}

const styles = StyleSheet.create({
  // Pictures are looked at in the dark, whatever the phone is set to.
  viewer: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: spacing.medium,
    backgroundColor: 'rgba(3,7,14,0.96)',
  },
  full: { width: '100%', height: '82%' },
  close: { color: '#FFFFFF' },
});
