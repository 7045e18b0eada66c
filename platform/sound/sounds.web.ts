import { Asset } from 'expo-asset';

import { soundAsset } from './soundAssets';
import type { StartSound } from './sounds.types';

/** Rejects if the browser blocks sounds until the page is touched. */
export const startSound: StartSound = async (asset, volume, onEnd) => {
  const audio = new Audio(Asset.fromModule(soundAsset(asset)).uri);
  audio.volume = volume;
  audio.onended = onEnd;
  await audio.play();
  return { stop: () => audio.pause() };
};
