/*
 * Shows a picture or a video of a job over the whole screen. Pictures go to the picture viewer,
 * while a video gets a dark overlay with a caption, a close button and the Video component, which
 * other dark pages can use too. Video opens a player for its address, holds it in state once it is
 * there, and closes it when the address changes or the component goes away.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { PlayerView } from '@/platform/media/PlayerView';
import { openPlayer } from '@/platform/media/player';
import type { MediaPlayer } from '@/platform/media/player.types';
import { Button } from '@/ui/Button';
import { usePhoneInsets } from '@/ui/ClearAbove';
import { Overlay } from '@/ui/Overlay';
import { PictureViewer } from '@/ui/PictureViewer';
import { Spinner } from '@/ui/Spinner';
import { Text } from '@/ui/Text';
import { darkColors, spacing, ThemeColors } from '@/ui/theme';
import type { StyleReference } from '../../records/work/styleReferences';

interface MediaPreviewProps {
  media: StyleReference;
  onClose: () => void;
}

/** A picture or a video of a job on the whole screen. */
export function MediaPreview({ media: { type, uri, sequence }, onClose }: MediaPreviewProps) {
  // Needed for videos only, but hooks must run in the same order on each draw, so it stands before
  // the return for pictures.
  const { top, bottom } = usePhoneInsets();
  // A video with sequence 2 gives "STYLE VIDEO · 2". Screen readers get the same words as the name
  // of the overlay.
  const caption = `${type === 'video' ? 'STYLE VIDEO' : 'STYLE IMAGE'} · ${sequence}`;
  if (type === 'image') return <PictureViewer address={uri} label={caption} onClose={onClose} />;
  return (
    <Overlay
      statusBarTranslucent
      animationType="fade"
      aria-label={caption}
      onRequestClose={onClose}
    >
      <ThemeColors value={darkColors}>
        <View style={[styles.screen, { paddingTop: top, paddingBottom: bottom + spacing.medium }]}>
          <Video address={uri} />
          <Text variant="overline" style={styles.caption}>
            {caption}
          </Text>
          <Button kind="quiet" label="Close" onPress={onClose} />
        </View>
      </ThemeColors>
    </Overlay>
  );
}

interface VideoProps {
  address: string;
  /** For pages with another main action. */
  isQuiet?: boolean;
}

/** A video with a button to play it, for dark pages. */
export function Video({ address, isQuiet = false }: VideoProps) {
  const [player, setPlayer] = useState<MediaPlayer | null>(null);
  const [isPlaying, setPlaying] = useState(false);
  const [hasFailed, setFailed] = useState(false);
  useEffect(() => {
    // Opening takes time, and the component may be gone or have another address by then. This
    // keeps a late result out of the state.
    let isOpen = true;
    // The button follows what the player reports, not what was pressed last.
    const opening = openPlayer(address, (status) => setPlaying(status.isPlaying));
    opening.then(
      (opened) => isOpen && setPlayer(opened),
      () => isOpen && setFailed(true),
    );
    // Closing hangs on the promise and not on the state, so that a player that is ready only after
    // this cleanup is closed as well. If opening failed there is nothing to close, and the empty
    // handler keeps the rejection from counting as unhandled.
    return () => {
      isOpen = false;
      opening.then(
        (opened) => opened.close(),
        () => {},
      );
    };
  }, [address]);
  // This takes the place of the play button too, as there is no player that it could start.
  if (hasFailed) {
    return <Text style={styles.middle}>This video could not be opened.</Text>;
  }
  return (
    <>
      <View style={styles.middle}>
        {player ? <PlayerView player={player} fit="contain" /> : <Spinner />}
      </View>
      <Button
        compact={isQuiet}
        kind={isQuiet ? 'quiet' : 'filled'}
        disabled={!player}
        icon={isPlaying ? 'pause' : 'play'}
        label={isPlaying ? 'Pause' : 'Play'}
        onPress={() => {
          if (isPlaying) player?.pause();
          else void player?.play();
        }}
      />
    </>
  );
}

const styles = StyleSheet.create({
  // Videos are looked at in the dark, whatever the phone is set to.
  screen: {
    flex: 1,
    gap: spacing.medium,
    paddingHorizontal: spacing.gutter,
    backgroundColor: '#03070E',
  },
  middle: { flex: 1, justifyContent: 'center' },
  caption: { textAlign: 'center' },
});
