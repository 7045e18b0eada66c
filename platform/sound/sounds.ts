import { createAudioPlayer, setAudioModeAsync } from 'expo-audio';

import { soundAsset } from './soundAssets';
import type { StartSound } from './sounds.types';

export const startSound: StartSound = async (asset, volume, onEnd) => {
  // Otherwise the first sound would pause the music of other apps.
  await setAudioModeAsync({ interruptionMode: 'mixWithOthers' });
  const player = createAudioPlayer(soundAsset(asset));
  const free = () => {
    player.pause();
    player.remove();
    player.release();
  };
  player.volume = volume;
  player.addListener('playbackStatusUpdate', ({ didJustFinish, error }) => {
    if (!didJustFinish && !error) return;
    free();
    onEnd();
  });
  player.play();
  return { stop: free };
};
