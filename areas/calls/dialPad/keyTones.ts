import { audioSession } from '@/platform/calls/audioSession';
import { callService } from '@/platform/calls/callService';
import { startSound } from '@/platform/sound/sounds';
import { vibrate } from '@/platform/touch/vibration';
import { currentCall } from '../engine/call';
import { callEngine } from '../phone/phoneEngine';

const names: Record<string, string> = { '*': 'star', '#': 'hash' };

/** Never throws: the key counts also without its tone. */
export async function playDTMF(key: string): Promise<void> {
  vibrate([0, 20]);
  if (currentCall(callEngine) && audioSession.hasRoutes) {
    // Playing a file would change the phone's audio mode, and so the sound of the call.
    await callService?.playDtmfTone?.(key).catch(() => {});
    return;
  }
  await startSound(`assets/dtmf/${names[key] ?? key}.wav`, 0.5, () => {}).catch(() => {});
}
