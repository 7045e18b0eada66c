/*
 * Shows one side of the open card as large as the window allows, in an overlay over the editor.
 * The side comes from the shared studio state and is changed through showSide, so the choice is
 * not private to the preview. The canvas gets no selection and no mover here, which leaves the
 * card to be looked at only.
 */
import { StyleSheet, useWindowDimensions, View } from 'react-native';

import { IconButton } from '@/ui/IconButton';
import { Overlay } from '@/ui/Overlay';
import { Screen } from '@/ui/Screen';
import { ScreenHeader } from '@/ui/ScreenHeader';
import { Segments } from '@/ui/Segments';
import { Text } from '@/ui/Text';
import { radii, spacing, useColors } from '@/ui/theme';
import { showSide } from '../../studio/library';
import { currentDocument } from '../../studio/studio';
import { BcgCardCanvas, heightFor } from '../canvas/BcgCardCanvas';
import { useStudio, useStudioState } from '../studioContext';

export function FullScreenPreview({ onClose }: { onClose: () => void }) {
  const studio = useStudio();
  const { background } = useColors();
  const window = useWindowDimensions();
  const document = useStudioState(currentDocument);
  const side = useStudioState((state) => state.side);
  const imageUris = useStudioState((state) => state.imageUris);
  // Comes after all the hooks, since React needs the same hooks in the same order at each render.
  if (!document) return null;
  // The page has this padding on both sides, so it is taken off twice.
  const room = window.width - 2 * spacing.medium;
  // The card takes at most 0.7 of the window's height. With a window 800 high and a room of 360 in
  // which the card would be 720 high, the width is 560 * 360 / 720 = 280.
  const width = Math.min(room, (window.height * 0.7 * room) / heightFor(room, document));
  return (
    <Overlay
      aria-label="Full-screen preview"
      animationType="slide"
      backdropColor={background}
      onRequestClose={onClose}
    >
      <Screen
        scrolls={false}
        header={
          <ScreenHeader title="Preview">
            <IconButton icon="close" label="Close preview" onPress={onClose} />
          </ScreenHeader>
        }
        style={styles.page}
      >
        <View style={styles.card}>
          <BcgCardCanvas document={document} side={side} width={width} imageUris={imageUris} />
        </View>
        <View style={styles.sides}>
          <Segments
            selected={side}
            onSelect={(chosen) => showSide(studio, chosen)}
            segments={[
              { value: 'front', label: 'Front' },
              { value: 'back', label: 'Back' },
            ]}
          />
        </View>
        <Text variant="caption" color="mutedText" style={styles.note}>
          Front and back at actual card proportions. This is a display preview, not a print-size
          proof.
        </Text>
      </Screen>
    </Overlay>
  );
}

const styles = StyleSheet.create({
  page: {
    alignItems: 'center',
    justifyContent: 'center',
    gap: spacing.large,
    padding: spacing.medium,
  },
  card: { borderRadius: radii.tile, overflow: 'hidden' },
  sides: { alignSelf: 'stretch' },
  note: { textAlign: 'center' },
});
