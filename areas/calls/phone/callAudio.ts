import { keyedQueue } from '@/base/async';
import { audioSession } from '@/platform/calls/audioSession';
import { callService } from '@/platform/calls/callService';
import type { AudioRoute } from '../engine/callEngine.types';

const enqueue = keyedQueue();
/** In order, so that the latest request wins. */
const inOrder = <Value>(task: () => Promise<Value>) => enqueue('audio', task);

let isOpen = false;

const isRoute = (value: unknown): value is AudioRoute =>
  value === 'earpiece' || value === 'speaker' || value === 'bluetooth';

/** Returns the route that is used, as a headset may be gone. */
export const openCallAudio = (route: AudioRoute): Promise<AudioRoute> =>
  inOrder(async () => {
    if (!isOpen) await audioSession.start();
    isOpen = true;
    const taken = await callService?.setAudioRoute?.(route);
    const actual = isRoute(taken) ? taken : route;
    await audioSession.select(actual);
    return actual;
  });

export const closeCallAudio = (): Promise<void> =>
  inOrder(async () => {
    if (!isOpen) return;
    isOpen = false;
    await audioSession.stop();
  });
