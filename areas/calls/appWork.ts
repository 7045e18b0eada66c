import { repeat } from '@/areas/account/work/repeat';
import { perPerson, type WorkItem } from '@/areas/account/work/workItem';
import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { keepAwake } from '@/platform/app/keepAwake';
import { ringtone } from '@/platform/calls/ringtone';
import { INCOMING_CALL_TAG } from './pendingCall';

export const incomingCallKeepAwake: WorkItem = {
  inputs: (now) => now.incomingCallId !== '' && [now.incomingCallId],
  start() {
    // If it fails, the call still rings.
    const held = keepAwake.hold(INCOMING_CALL_TAG).catch(() => {});
    return () => {
      held.then(() => keepAwake.release(INCOMING_CALL_TAG)).catch(() => {});
    };
  },
};

/** Asks once per start whether calls may cover the lock screen. */
export function createFullScreenCallPrompt(): WorkItem {
  let isShown = false;

  async function prompt(isCurrent: () => boolean): Promise<void> {
    const { canUseFullScreenIntent, openFullScreenIntentSettings } = ringtone ?? {};
    if (!canUseFullScreenIntent || !openFullScreenIntentSettings) return;
    if ((await canUseFullScreenIntent()) === true || !isCurrent() || isShown) return;
    isShown = true;
    brovikAlertAlert(
      'Enable full-screen incoming calls',
      'Orvanta needs Android full-screen call access so incoming calls can cover the lock screen and be answered without unlocking the phone.',
      [
        { text: 'Not now', style: 'cancel' },
        { text: 'Enable', onPress: () => void openFullScreenIntentSettings().catch(() => {}) },
      ],
    );
  }

  return {
    inputs: (now) => now.navigationReady && perPerson(now),
    start: (_now, isCurrent) =>
      repeat(() => prompt(isCurrent), '[Calls] full-screen incoming-call access check failed:'),
  };
}
