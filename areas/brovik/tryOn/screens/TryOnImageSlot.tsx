/*
 * Shows one picture slot of a look and lets the person fill or replace it. A press runs
 * `pickTamselImage` as a task, which writes a reduced copy into `lookPictures` under the slot's
 * key; the slot reads that same key and so draws itself again with the picture. The parent gets
 * nothing back and only says when the slot is blocked.
 */
import { Image } from 'expo-image';
import { StyleSheet, View } from 'react-native';

import { useTask } from '@/store/useTask';
import { Icon, type IconName } from '@/ui/Icon';
import { Spinner } from '@/ui/Spinner';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { radii, spacing, useColors } from '@/ui/theme';
import { useSlice, useWorkspace } from '../../workspace/screens/useWorkspace';
import { lookPictures, pickTamselImage, type TryOnSlot } from '../studio';

/**
 * The Record type asks for an entry for each slot, so a new slot without its words and icon
 * doesn't compile.
 */
const slots: Record<TryOnSlot, { label: string; hint: string; icon: IconName }> = {
  body: { label: 'Your Photo', hint: 'Upload or snap body/model image', icon: 'body-outline' },
  fabric: { label: 'Fabric', hint: 'Material, pattern, texture', icon: 'color-palette-outline' },
  design: { label: 'Style', hint: 'Reference design or fashion idea', icon: 'shirt-outline' },
};

/** One of the pictures that a look is made of. */
export function TryOnImageSlot({ slot, disabled }: { slot: TryOnSlot; disabled: boolean }) {
  const workspace = useWorkspace();
  const colors = useColors();
  // Null until something is picked. If the person closes the library without a choice, the slice
  // isn't touched and the earlier picture stays.
  const picture = useSlice(lookPictures, (now) => now[slot]);
  // Large photos take a while to be made smaller.
  const picking = useTask('Image selection failed');
  // These words also serve screen readers: an empty slot reads "Fabric. Material, pattern,
  // texture", a filled one "Fabric. Tap to replace".
  const { label, hint, icon } = slots[slot];
  return (
    <Touchable
      accessibilityLabel={picture ? `${label}. Tap to replace` : `${label}. ${hint}`}
      aria-busy={picking.isBusy}
      disabled={disabled || picking.isBusy}
      feedback="fade"
      onPress={() => void picking.run(() => pickTamselImage(workspace, slot))}
      style={[
        styles.slot,
        { borderColor: colors.outline, backgroundColor: colors.surface },
        picture !== null && styles.filled,
      ]}
    >
      {picture ? (
        <>
          <Image source={picture} contentFit="cover" style={StyleSheet.absoluteFill} />
          <View style={styles.words}>
            <Text variant="overline" style={styles.white}>
              {label.toUpperCase()}
            </Text>
            <Text variant="caption" style={styles.white}>
              Tap to replace
            </Text>
          </View>
        </>
      ) : (
        <>
          {picking.isBusy ? <Spinner /> : <Icon name={icon} color="softText" />}
          <Text variant="label" style={styles.centred}>
            {label}
          </Text>
          <Text variant="caption" color="mutedText" style={styles.centred}>
            {hint}
          </Text>
        </>
      )}
    </Touchable>
  );
}

/**
 * `filled` comes last in the style list, so its transparent border wins over the outline colour.
 * The width of 1 remains, which keeps the content from shifting when a picture arrives. `overflow`
 * cuts the picture to the round corners.
 */
const styles = StyleSheet.create({
  slot: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: spacing.tiny,
    minHeight: 152,
    padding: spacing.small,
    borderWidth: 1,
    borderStyle: 'dashed',
    borderRadius: radii.medium,
    overflow: 'hidden',
  },
  filled: { justifyContent: 'flex-end', borderStyle: 'solid', borderColor: 'transparent' },
  centred: { textAlign: 'center' },
  words: {
    alignSelf: 'stretch',
    alignItems: 'center',
    paddingVertical: spacing.tiny,
    borderRadius: radii.small,
    // Dark over any picture.
    backgroundColor: 'rgba(8,15,30,0.78)',
  },
  white: { color: '#FFFFFF' },
});
