/*
 * Work that concerns this phone itself: staying awake during an incoming call, registering its
 * key, recovering group state and asking for full-screen calls. Jobs that finish late check
 * isCurrent before they store or show something, as the person may have changed meanwhile.
 */
import { registerThisPhone } from '@/areas/chat/keys/envelopes';
import { recoverGroupAccountState } from '@/areas/groups/groupService';
import { INCOMING_CALL_TAG } from '@/areas/notifications/pendingCall';
import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { ensureOrvantaDeviceId } from '@/base/device/deviceIdentity';
import { keepAwake } from '@/platform/app/keepAwake';
import { ringtone } from '@/platform/calls/ringtone';
import { groupRecoveryKey } from '../storedKeys';
import { repeat } from './repeat';
import { perPerson, perSession, type WorkItem } from './workItem';

export const incomingCallKeepAwake: WorkItem = {
  inputs: (now) => now.incomingCallId !== '' && [now.incomingCallId],
  start() {
    // If it fails, the call still rings.
    const held = keepAwake.hold(INCOMING_CALL_TAG).catch(() => {});
    // Releasing waits until the hold has settled; otherwise a slow hold could take effect after
    // its release and outlast the call.
    return () => {
      held.then(() => keepAwake.release(INCOMING_CALL_TAG)).catch(() => {});
    };
  },
};

/** Other phones need this phone's public key to share conversation keys with it. */
export const deviceKeyRegistration: WorkItem = {
  inputs: perSession,
  start() {
    // Not repeated: a failure is logged, and the next attempt comes with the next start of this
    // item.
    registerThisPhone().catch((error) =>
      console.warn('[ChatCrypto] device key registration failed:', error),
    );
  },
};

export const groupRecovery: WorkItem = {
  inputs: perSession,
  start({ userId }, _session, isCurrent) {
    const store = async () => {
      const snapshot = await recoverGroupAccountState(await ensureOrvantaDeviceId());
      // Without this test, a recovery that ends after a change of person would still be stored. A
      // missing snapshot is stored as an empty object.
      if (!isCurrent()) return;
      await groupRecoveryKey.of(userId).set(snapshot ?? {});
    };
    return repeat(store, '[GroupRecovery] authoritative recovery failed:');
  },
};

/** Asks once per start whether calls may cover the lock screen. */
export function createFullScreenCallPrompt(): WorkItem {
  // Lives outside the work item's runs, so it survives a change of person.
  let isShown = false;

  async function prompt(isCurrent: () => boolean): Promise<void> {
    // Where there is no ringtone module, the empty object leaves both functions undefined and the
    // prompt ends quietly.
    const { canUseFullScreenIntent, openFullScreenIntentSettings } = ringtone ?? {};
    if (!canUseFullScreenIntent || !openFullScreenIntentSettings) return;
    if ((await canUseFullScreenIntent()) === true || !isCurrent() || isShown) return;
    // Set before the alert opens, so a later return to the app does not ask again, whatever the
    // answer was.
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
    start: (_now, _session, isCurrent) =>
      repeat(() => prompt(isCurrent), '[Calls] full-screen incoming-call access check failed:'),
  };
}
