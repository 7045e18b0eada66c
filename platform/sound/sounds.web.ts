/*
 * Plays the app's sounds through the browser's audio elements, once or in a loop. Both functions
 * resolve when playback has begun and reject if the browser refuses it.
 */
import { Asset } from 'expo-asset';

import { soundAsset } from './soundAssets';
import type { StartLoop, StartSound } from './sounds.types';

/** Fails where the browser is silent until somebody has touched the page. */
export const startSound: StartSound = async (asset, volume, onEnd) => {
  const audio = new Audio(Asset.fromModule(soundAsset(asset)).uri);
  audio.volume = volume;
  // Runs at the natural end only: stop pauses, which doesn't trigger it.
  audio.onended = onEnd;
  await audio.play();
  return { stop: () => audio.pause() };
};

export const startLoop: StartLoop = async (asset, volume) => {
  const audio = new Audio(Asset.fromModule(soundAsset(asset)).uri);
  audio.volume = volume;
  audio.loop = true;
  await audio.play();
  return { stop: () => audio.pause() };
};
