/*
 * Opens a video or sound with `expo-video` and turns the player's events into status reports. The
 * promise settles at the first 'readyToPlay' or at an error before it. Callers use milliseconds,
 * the native player seconds.
 */
import { createVideoPlayer, type VideoPlayer } from 'expo-video';

import type { MediaPlayer, OpenPlayer } from './player.types';

/** In seconds. */
const reportInterval = 0.25;
/** In seconds. The last position is a little before the end. */
const endTolerance = 0.1;

/** With the device's own player, which the view needs. */
export interface NativePlayer extends MediaPlayer {
  native: VideoPlayer;
}

export const openPlayer: OpenPlayer = (address, onStatus) =>
  new Promise((resolve, reject) => {
    const native = createVideoPlayer(address);
    let isOpen = true;
    let isReady = false;
    const close = () => {
      // A second call must not release the native player again.
      if (!isOpen) return;
      isOpen = false;
      native.release();
    };
    const report = (error?: string) => {
      // A released player can't be read any more.
      if (!isOpen) return;
      const { playing, currentTime, status } = native;
      const duration = native.duration || 0;
      onStatus({
        isPlaying: playing,
        isBuffering: status === 'loading',
        position: currentTime * 1000,
        duration: duration * 1000,
        hasEnded: !playing && duration > 0 && currentTime >= duration - endTolerance,
        error,
      });
    };
    native.preservesPitch = true;
    native.timeUpdateEventInterval = reportInterval;
    native.addListener('timeUpdate', () => report());
    native.addListener('playingChange', () => report());
    native.addListener('playToEnd', () => report());
    native.addListener('statusChange', ({ status, error }) => {
      if (status === 'readyToPlay') {
        isReady = true;
        resolve(player);
      }
      // Comes before `close`, after which the error would no longer be reported.
      report(error?.message);
      // Once the player has been ready, errors reach the caller only through `onStatus`, and the
      // player stays open until the caller closes it.
      if (status !== 'error' || isReady) return;
      close();
      reject(new Error(error?.message ?? 'The file can’t be played.'));
    });
    const player: NativePlayer = {
      native,
      play: async () => native.play(),
      pause: () => native.pause(),
      seek(position) {
        // 2500 milliseconds become 2.5 seconds.
        native.currentTime = position / 1000;
      },
      setRate(rate) {
        native.playbackRate = rate;
      },
      setMuted(isMuted) {
        native.muted = isMuted;
      },
      setRepeating(isRepeating) {
        native.loop = isRepeating;
      },
      close,
    };
  });
