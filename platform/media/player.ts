import { createVideoPlayer, type VideoPlayer } from 'expo-video';

import type { MediaPlayer, OpenPlayer } from './player.types';

/** In seconds. */
const reportInterval = 0.25;

/** Also has the device's own player, which the view needs. */
export interface NativePlayer extends MediaPlayer {
  native: VideoPlayer;
}

export const openPlayer: OpenPlayer = (address, onStatus) =>
  new Promise((resolve, reject) => {
    const native = createVideoPlayer(address);
    let isOpen = true;
    const close = () => {
      if (!isOpen) return;
      isOpen = false;
      native.release();
    };
    const report = (more: { hasEnded?: boolean; error?: string } = {}) => {
      if (!isOpen) return;
      onStatus({
        isPlaying: native.playing,
        isBuffering: native.status === 'loading',
        position: native.currentTime * 1000,
        duration: Math.max(0, native.duration * 1000) || 0,
        hasEnded: false,
        ...more,
      });
    };
    native.preservesPitch = true;
    native.timeUpdateEventInterval = reportInterval;
    native.addListener('timeUpdate', () => report());
    native.addListener('playingChange', () => report());
    native.addListener('playToEnd', () => report({ hasEnded: !native.loop }));
    native.addListener('statusChange', ({ status, error }) => {
      if (status === 'readyToPlay') resolve(player);
      report({ error: error?.message });
      if (status !== 'error') return;
      // Without effect after it was opened.
      reject(new Error(error?.message ?? 'The file can’t be played.'));
    });
    const player: NativePlayer = {
      native,
      play: async () => native.play(),
      pause: () => native.pause(),
      seek(position) {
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
