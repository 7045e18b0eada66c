/*
 * Draws a wrapping row of square tiles from a list the caller owns, and keeps no state of its own.
 * Presses go back to the caller as the position in `media`, counted from 0, so the caller must
 * change the list itself and pass it in again. Which controls appear follows from the optional
 * props: a mark, a button to remove and a last tile to add are each drawn only when given. An
 * empty list without `add` leaves an empty row.
 */
import { StyleSheet, View } from 'react-native';

import { files } from '@/platform/storage/files';
import { Icon, type IconName } from '../Icon';
import { SmallPicture } from '../SmallPicture';
import { Text } from '../Text';
import { Touchable } from '../Touchable';
import { radii, useColors } from '../theme';

interface MediaTilesProps {
  /** Pictures; of videos, a frame or only a sign. */
  media: readonly { uri: string; isVideo?: boolean }[];
  /** What one of them is, for screen readers. */
  name: string;
  /** Numbers the pictures for people who talk about them: "I" makes I1, I2. */
  mark?: string;
  /**
   * Without it the tiles are disabled and announced as plain images instead of image buttons.
   */
  onOpen?: (index: number) => void;
  onRemove?: (index: number) => void;
  /** The last tile, while there may be more. */
  add?: { label: string; icon?: IconName; disabled?: boolean; onPress: () => void };
}

/** Square pictures, which can be opened, removed and added to. */
export function MediaTiles({ media, name, mark, onOpen, onRemove, add }: MediaTilesProps) {
  const colors = useColors();
  return (
    <View style={styles.tiles}>
      {media.map(({ uri, isVideo }, index) => {
        // People count from 1 while the callbacks count from 0: the tile at index 0 with the name
        // "Photo" is read as "Photo 1", and its button as "Remove Photo 1".
        const numbered = `${name} ${index + 1}`;
        // The index in the key keeps two tiles with the same address apart. It also means that
        // removing a tile mounts those after it anew, as their keys change. The remove button lies
        // beside the picture's touchable, not within it, so it works even when the picture is
        // disabled.
        return (
          <View key={`${index} ${uri}`} style={styles.tile}>
            <Touchable
              accessibilityLabel={numbered}
              accessibilityRole={onOpen ? 'imagebutton' : 'image'}
              disabled={!onOpen}
              feedback="fade"
              onPress={() => onOpen?.(index)}
              style={[styles.picture, { backgroundColor: colors.raised }]}
            >
              {isVideo ? (
                <Icon name="play-circle" size={32} color="softText" style={styles.sign} />
              ) : (
                <SmallPicture
                  address={files.sourceOf(uri)}
                  contentPosition="top"
                  style={styles.picture}
                />
              )}
              {mark && (
                <Text variant="caption" maxFontSizeMultiplier={1.2} style={styles.mark}>
                  {`${mark}${index + 1}`}
                </Text>
              )}
            </Touchable>
            {onRemove && (
              <Touchable
                accessibilityLabel={`Remove ${numbered}`}
                feedback="fade"
                hitSlop={8}
                onPress={() => onRemove(index)}
                style={styles.remove}
              >
                <Icon name="close" size={16} style={styles.cross} />
              </Touchable>
            )}
          </View>
        );
      })}
      {add && (
        <Touchable
          disabled={add.disabled}
          onPress={add.onPress}
          style={[styles.picture, styles.add, { borderColor: colors.outline }]}
        >
          <Icon name={add.icon ?? 'images-outline'} size={22} color="softText" />
          <Text variant="caption" color="softText" maxFontSizeMultiplier={1.2} style={styles.label}>
            {add.label}
          </Text>
        </Touchable>
      )}
    </View>
  );
}

/**
 * Tile and picture share this side, so the corner button and the mark, placed 4 points from the
 * edges, lie on the picture.
 */
const side = 88;
/** Dark over any picture. */
const overPictures = 'rgba(8,15,30,0.78)';

const styles = StyleSheet.create({
  tiles: { flexDirection: 'row', flexWrap: 'wrap', gap: 10 },
  tile: { width: side, height: side },
  picture: { width: side, height: side, borderRadius: radii.medium, overflow: 'hidden' },
  sign: { margin: 'auto' },
  remove: {
    position: 'absolute',
    top: 4,
    right: 4,
    alignItems: 'center',
    justifyContent: 'center',
    width: 28,
    height: 28,
    borderRadius: 14,
    backgroundColor: overPictures,
  },
  cross: { color: '#FFFFFF' },
  mark: {
    position: 'absolute',
    left: 4,
    bottom: 4,
    paddingHorizontal: 6,
    borderRadius: 8,
    color: '#FFFFFF',
    backgroundColor: overPictures,
  },
  add: {
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
    borderWidth: 1,
    borderStyle: 'dashed',
  },
  label: { fontWeight: '500', textAlign: 'center' },
});
