/*
 * Lays out the people of a video call as rows of equally growing tiles. Participants and the
 * user's own camera are first brought into one tile shape, then cut to the maximum, and then
 * sliced into rows by a column count that depends on the window's shape. Tile draws each one as a
 * video or, without a camera, as an avatar.
 */
import { StyleSheet, useWindowDimensions, View } from 'react-native';

import { PersonAvatar } from '@/areas/people/screens/person/PersonAvatar';
import type { VideoTrack } from '@/platform/calls/mediaRoom.types';
import { VideoView } from '@/platform/calls/VideoView';
import { useAppStore } from '@/store/appStore';
import { Icon } from '@/ui/Icon';
import { Text } from '@/ui/Text';
import { darkColors, radii, spacing } from '@/ui/theme';
import { glass } from '../callColors';
import { useCallEngine } from '../useCallEngine';

/**
 * In a group this leaves room for five others, since the user's own tile counts too.
 */
const maxTiles = 6;

interface TileProps {
  uid: string;
  name: string;
  /** Shown in place of the name. */
  label?: string;
  /**
   * Null shows the avatar instead.
   */
  camera: VideoTrack | null;
  isMuted: boolean;
  isMirrored?: boolean;
}

/**
 * Upright, one or two tiles are stacked and more go in two columns. On a wide window up to three
 * share one row, and more are split over two rows: 4 gives 2 columns, 5 and 6 give 3.
 */
function columnsFor(tiles: number, isWide: boolean): number {
  if (!isWide) return tiles > 2 ? 2 : 1;
  return tiles > 3 ? Math.ceil(tiles / 2) : tiles;
}

/** A tile for each person in a video call. */
export function GroupGrid() {
  const { width, height } = useWindowDimensions();
  const user = useAppStore((state) => state.user);
  const { contact, callParticipants, localVideoTrack, isMuted, cameraFacing } = useCallEngine(
    (state) => state,
  );
  const others = callParticipants.map(({ identity, name, camera, microphone }) => ({
    uid: identity,
    name,
    camera,
    isMuted: microphone === 'muted',
  }));
  // The avatar still uses the real name, while the label reads "You". Only the front camera is
  // mirrored.
  const own = {
    uid: user?.ovUserId ?? '',
    name: user?.name ?? '',
    label: 'You',
    camera: localVideoTrack,
    isMuted,
    isMirrored: cameraFacing === 'front',
  };
  // The own tile comes first so that the cut can't remove it. Outside a group it is left out, as
  // callLayout then offers the own video as the small one.
  const tiles: TileProps[] = (contact?.isGroup ? [own, ...others] : others).slice(0, maxTiles);
  const columns = columnsFor(tiles.length, width > height);
  // Five tiles in two columns make rows of 2, 2 and 1, and the single tile stretches over the full
  // width.
  const rows = Array.from({ length: Math.ceil(tiles.length / columns) }, (_, row) =>
    tiles.slice(row * columns, (row + 1) * columns),
  );
  return (
    <View style={styles.grid}>
      {rows.map((row, index) => (
        <View key={index} style={styles.row}>
          {row.map((tile) => (
            <Tile key={tile.uid} {...tile} isAboveControls={index === rows.length - 1} />
          ))}
        </View>
      ))}
    </View>
  );
}

interface PlacedTileProps extends TileProps {
  /** Its lower part is hidden while the controls show. */
  isAboveControls: boolean;
}

/**
 * Tiles in the last row carry their name at the top, where the controls don't cover it.
 */
const Tile = ({
  uid,
  name,
  label = name,
  camera,
  isMuted,
  isMirrored,
  isAboveControls,
}: PlacedTileProps) => (
  <View style={styles.tile}>
    {camera ? (
      <VideoView track={camera} isMirrored={isMirrored} />
    ) : (
      <PersonAvatar name={name} uid={uid} size={72} />
    )}
    <View style={[styles.name, isAboveControls ? styles.atTop : styles.atBottom]}>
      {isMuted && <Icon name="mic-off" size={12} color="text" />}
      <Text variant="caption" numberOfLines={1} maxFontSizeMultiplier={1.3} style={styles.label}>
        {label}
      </Text>
    </View>
  </View>
);

const styles = StyleSheet.create({
  grid: { flex: 1, gap: 2 },
  row: { flex: 1, flexDirection: 'row', gap: 2 },
  tile: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    overflow: 'hidden',
    backgroundColor: darkColors.surface,
  },
  name: {
    position: 'absolute',
    left: spacing.small,
    maxWidth: '90%',
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.tiny,
    paddingVertical: spacing.tiny,
    paddingHorizontal: spacing.small,
    borderRadius: radii.small,
    backgroundColor: glass,
  },
  atTop: { top: spacing.small },
  atBottom: { bottom: spacing.small },
  label: { flexShrink: 1 },
});
