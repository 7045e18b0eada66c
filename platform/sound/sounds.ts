import { createVideoPlayer, type VideoPlayer } from 'expo-video';

import { soundAsset } from './soundAssets';
import type { StartLoop, StartSound } from './sounds.types';

/** Leaves the phone's sound mode alone, which belongs to calls: its own and the mobile network's. */
function open(asset: string, volume: number): VideoPlayer {
  const player = createVideoPlayer(soundAsset(asset));
  player.audioMixingMode = 'mixWithOthers';
  player.volume = volume;
  return player;
}

export const startSound: StartSound = async (asset, volume, onEnd) => {
  const player = open(asset, volume);
  let isOpen = true;
  const stop = () => {
    if (isOpen) player.release();
    isOpen = false;
  };
  const end = () => {
    stop();
    onEnd();
  };
  player.addListener('playToEnd', end);
  player.addListener('statusChange', ({ status }) => {
    if (status === 'error') end();
  });
  player.play();
  return { stop };
};

export const startLoop: StartLoop = async (asset, volume) => {
  const player = open(asset, volume);
  player.loop = true;
  player.play();
  return { stop: () => player.release() };
};
