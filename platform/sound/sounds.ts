import { createAudioPlayer } from 'expo-audio';

import { setSoundMode } from './audioMode';
import { soundAsset } from './soundAssets';
import type { StartLoop, StartSound } from './sounds.types';

export const startSound: StartSound = async (asset, volume, onEnd) => {
  // Otherwise the first sound would pause the music of other apps.
  await setSoundMode({ interruptionMode: 'mixWithOthers' });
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

export const startLoop: StartLoop = async (asset, volume) => {
  await setSoundMode({ playsInSilentMode: true, interruptionMode: 'mixWithOthers' });
  const player = createAudioPlayer(soundAsset(asset));
  player.volume = volume;
  player.loop = true;
  const resuming = player.addListener('playbackStatusUpdate', ({ isLoaded, playing }) => {
    if (isLoaded && !playing) player.play();
  });
  player.play();
  return {
    stop() {
      resuming.remove();
      player.pause();
      player.remove();
      player.release();
    },
  };
};
