import { createVideoPlayer } from 'expo-video';

import { soundAsset } from './soundAssets';
import type { StartLoop, StartSound } from './sounds.types';

/** Leaves the phone's sound mode alone, which belongs to calls: its own and the mobile network's. */
function open(asset: string, volume: number) {
  const player = createVideoPlayer(soundAsset(asset));
  player.audioMixingMode = 'mixWithOthers';
  player.volume = volume;
  let isOpen = true;
  const stop = () => {
    if (isOpen) player.release();
    isOpen = false;
  };
  return { player, isOpen: () => isOpen, stop };
}

export const startSound: StartSound = async (asset, volume, onEnd) => {
  const { player, isOpen, stop } = open(asset, volume);
  const end = () => {
    if (!isOpen()) return;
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
  const { player, isOpen, stop } = open(asset, volume);
  player.loop = true;
  // It pauses with a voice message that the call interrupts.
  player.addListener('playingChange', ({ isPlaying }) => {
    if (!isPlaying && isOpen()) player.play();
  });
  player.play();
  return { stop };
};
