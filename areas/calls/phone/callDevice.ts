/*
 * Gathers what the call engine needs from the phone into one object: sounds, audio, permissions,
 * health and the removal of ringing screens. Most of it passes straight to other modules. The rest
 * adapts the native call service, which may be absent, and turns its failures into answers with
 * which a call can go on.
 */
import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { requestCallPermissions } from '@/platform/calls/callPermissions';
import { callService } from '@/platform/calls/callService';
import { notifications } from '@/platform/notifications/notifications';
import { vibrate } from '@/platform/touch/vibration';
import { pushText } from '@/server/pushFields';
import { useAppStore } from '@/store/appStore';
import type { CallDevice } from '../engine/callEngine.types';
import { forgetCall } from '../incoming/ringingCalls';
import { startDialTone, stopDialTone } from '../sounds/ringback';
import { closeCallAudio, findAudioRoutes, openCallAudio } from './callAudio';
import { readHealth, takeMobileCall } from './deviceHealth';

/** Removes the call's ringing screens and notifications. Never throws. */
async function dismissCall(callId: string): Promise<void> {
  forgetCall(callId);
  // The three removals run side by side, and a failed one doesn't keep the others from finishing.
  await Promise.allSettled([
    callService?.acknowledgePendingCallAction?.(callId, 'answer'),
    callService?.dismissIncomingCall?.(callId),
    notifications.dismissWhere((push) => pushText(push, 'call') === callId),
  ]);
}

export const callDevice: CallDevice = {
  startRingback: () => void startDialTone(useAppStore.getState().ringtone),
  stopRingback: stopDialTone,
  async openAudio(route) {
    try {
      return await openCallAudio(route);
    } catch (error) {
      // The call works without it, but only on the phone's own speakers.
      console.warn('[LiveKitCall] setCallAudioMode failed:', error);
      // Nothing has confirmed the headset, so bluetooth becomes the earpiece, while "speaker"
      // stays "speaker".
      return route === 'bluetooth' ? 'earpiece' : route;
    }
  },
  closeAudio: closeCallAudio,
  findAudioRoutes,
  readHealth,
  takeMobileCall,
  vibrate,
  playKeyTone: (key) => void callService?.playDtmfTone?.(key).catch(() => {}),
  requestPermissions: requestCallPermissions,
  // Only an explicit false holds the answer back. A missing service gives undefined and a failed
  // one true, and both let the person answer.
  prepareAnswer: async () =>
    (await callService?.prepareIncomingCallPresentation?.().catch(() => true)) !== false,
  dismissCall,
  alert: (title, message) => brovikAlertAlert(title, message),
};
