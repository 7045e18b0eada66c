/*
 * Opens and closes the phone's call audio and finds where the sound can go. Opening and closing
 * share one queue and the isOpen flag, so a close asked for during an opening runs after it.
 * Reading the routes doesn't wait in that queue.
 */
import { keyedQueue } from '@/base/async';
import { fieldsOf, firstText } from '@/base/fields';
import { audioSession } from '@/platform/calls/audioSession';
import { callService } from '@/platform/calls/callService';
import type { AudioRoute, AudioRoutes } from '../engine/callEngine.types';

const enqueue = keyedQueue();
/** In order, so that the latest request wins. */
const inOrder = <Value>(task: () => Promise<Value>) => enqueue('audio', task);

let isOpen = false;

const isRoute = (value: unknown): value is AudioRoute =>
  value === 'earpiece' || value === 'speaker' || value === 'bluetooth';

/** Returns the route that is used, as a headset may be gone. */
export const openCallAudio = (route: AudioRoute): Promise<AudioRoute> =>
  inOrder(async () => {
    // Within an open session, another request only changes the route.
    if (!isOpen) await audioSession.start();
    // Set after the start, so that a failed start is tried again by the next opening.
    isOpen = true;
    await audioSession.select(route);
    const taken = await callService?.setAudioRoute?.(route);
    if (!isRoute(taken) || taken === route) return route;
    // Asked for bluetooth, the service may answer "earpiece": the session then follows, and the
    // caller gets "earpiece".
    await audioSession.select(taken);
    return taken;
  });

export async function findAudioRoutes(): Promise<AudioRoutes> {
  const told = fieldsOf(
    callService?.getAudioRoutes
      ? await callService.getAudioRoutes()
      : { bluetooth: (await audioSession.outputs()).includes('bluetooth') },
  );
  // Earpiece and speaker count unless denied, bluetooth only if confirmed.
  return {
    earpiece: told.earpiece !== false,
    speaker: told.speaker !== false,
    bluetooth: told.bluetooth === true,
    bluetoothName: firstText(told, 'bluetoothName') || 'Bluetooth',
  };
}

export const closeCallAudio = (): Promise<void> =>
  inOrder(async () => {
    if (!isOpen) return;
    isOpen = false;
    await callService?.setAudioRoute?.('').catch(() => {});
    await audioSession.stop();
  });
