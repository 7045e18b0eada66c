/*
 * Ties the phone itself to the app's state: keeping the screen awake during a call, registering
 * its chat key, storing group recovery data and asking for full-screen calls. Each job first
 * checks its inputs and returns undefined when one is missing. Jobs whose work outlasts the start
 * return a function that ends it, and those that await something look at isActive before they act
 * on the answer.
 */
import { brovikAlertAlert } from '@/lib/alerts/alertBus';
import { registerThisPhone } from '@/lib/chat/keys/envelopes';
import { ensureOrvantaDeviceId } from '@/lib/device/deviceIdentity';
import { recoverGroupAccountState } from '@/lib/groups/groupService';
import { INCOMING_CALL_TAG } from '@/lib/notifications/pendingCall';
import { keepAwake } from '@/platform/app/keepAwake';
import { ringtone } from '@/platform/calls/ringtone';
import { keyValue } from '@/platform/storage/keyValue';
import { repeat } from './repeat';
import type { WorkItem } from './workItem';

export const incomingCallKeepAwake: WorkItem = {
  name: 'incoming-call keep-awake',
  inputs: (now) => [now.incomingCallId],
  start(now) {
    if (!now.incomingCallId) return undefined;
    // A call also rings on a screen that goes dark.
    const held = keepAwake.hold(INCOMING_CALL_TAG).catch(() => {});
    return () => {
      // Release waits for hold to settle, so a call that ends at once cannot release first and
      // leave the screen held afterwards. A failed hold was already caught, so release runs then
      // too.
      held.then(() => keepAwake.release(INCOMING_CALL_TAG)).catch(() => {});
    };
  },
};

/** Others seal the keys of conversations for this phone, once they know its own. */
export const deviceKeyRegistration: WorkItem = {
  name: 'device chat key registration',
  inputs: (now) => [now.admitted, now.userId, now.token],
  start(now) {
    if (!now.admitted || !now.userId || !now.token) return undefined;
    // Not awaited, and without an end: a registration under way goes on when the inputs change,
    // and a failure is only logged.
    registerThisPhone().catch((error) =>
      console.warn('[ChatCrypto] device key registration failed:', error),
    );
    return undefined;
  },
};

export const groupRecovery: WorkItem = {
  name: 'group recovery snapshot',
  inputs: (now) => [now.admitted, now.userId, now.token],
  start({ admitted, userId, token }) {
    if (!admitted || !userId || !token) return undefined;
    let isActive = true;
    const store = async () => {
      const snapshot = await recoverGroupAccountState(await ensureOrvantaDeviceId());
      // The run may have ended during the two awaits, for instance by a change of user. Its late
      // snapshot is then dropped instead of stored.
      if (!isActive) return;
      await keyValue.set(`orvanta:group:recovery:v1:${userId}`, JSON.stringify(snapshot ?? {}));
    };
    const end = repeat(store, '[GroupRecovery] authoritative recovery failed:');
    return () => {
      isActive = false;
      end();
    };
  },
};

/** Asks once for each start of the app whether calls may cover the lock screen. */
export function createFullScreenCallPrompt(): WorkItem {
  // Lives outside start, so it outlasts every restart of the job. Creating the prompt a second
  // time would allow a second question.
  let isShown = false;

  async function prompt(isActive: () => boolean): Promise<void> {
    const { canUseFullScreenIntent, openFullScreenIntentSettings } = ringtone ?? {};
    if (!canUseFullScreenIntent || !openFullScreenIntentSettings) return;
    // Anything but true counts as no access. isShown is read after the await, so of two checks
    // that overlap only the first to get here asks.
    if ((await canUseFullScreenIntent()) === true || !isActive() || isShown) return;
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
    name: 'full-screen call permission prompt',
    inputs: (now) => [now.admitted, now.navigationReady, now.userId],
    start(now) {
      if (!now.admitted || !now.navigationReady || !now.userId) return undefined;
      let isActive = true;
      const end = repeat(
        () => prompt(() => isActive),
        '[Calls] full-screen incoming-call access check failed:',
      );
      return () => {
        isActive = false;
        end();
      };
    },
  };
}
