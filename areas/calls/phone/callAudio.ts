import { keyedQueue } from '@/base/async';
import { audioSession } from '@/platform/calls/audioSession';
import { callService } from '@/platform/calls/callService';
import type { AudioRoute } from '../engine/callEngine.types';

const enqueue = keyedQueue();
/** What was asked for last has to be what lasts. */
const inTurn = <Value>(task: () => Promise<Value>) => enqueue('audio', task);

let isOpen = false;

const isRoute = (value: unknown): value is AudioRoute =>
  value === 'earpiece' || value === 'speaker' || value === 'bluetooth';

/** Returns where the phone really plays the call: a headset may be gone. */
export const openCallAudio = (route: AudioRoute): Promise<AudioRoute> =>
  inTurn(async () => {
    if (!isOpen) await audioSession.start();
    isOpen = true;
    const taken = await callService?.setAudioRoute?.(route);
    const actual = isRoute(taken) ? taken : route;
    await audioSession.select(actual);
    return actual;
  });

export const closeCallAudio = (): Promise<void> =>
  inTurn(async () => {
    if (!isOpen) return;
    isOpen = false;
    await audioSession.stop();
  });
