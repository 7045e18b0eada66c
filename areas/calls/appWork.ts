import { repeat } from '@/areas/account/work/repeat';
import { perPerson, type WorkItem } from '@/areas/account/work/workItem';
import { onTerminatedHere } from '@/areas/people/relationships/terminatedHere';
import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { keepAwake } from '@/platform/app/keepAwake';
import { callService } from '@/platform/calls/callService';
import { ringtone } from '@/platform/calls/ringtone';
import { followCallRequests } from './callPerson';
import { settleKeptEnds } from './engine/callEnds';
import { closeCallEngine } from './engine/callEngine';
import { followIncomingCalls } from './incoming/incomingCalls';
import { runRingJobs } from './incoming/ringJobs';
import { followRingtonePreference } from './incoming/ringtonePreference';
import { INCOMING_CALL_TAG } from './pendingCall';
import { runCallJobs } from './phone/callJobs';
import { followContactNames } from './phone/contactNames';
import { callEngine } from './phone/phoneEngine';
import { purgeLocalCallHistoryForPeer } from './recent/recentCalls';

/** Also without a network: a call that loses it continues when it returns. */
export const calls: WorkItem = {
  inputs: (now) => now.userId !== '' && [now.userId],
  start({ userId }) {
    const ends = [
      followContactNames(userId),
      runCallJobs(callEngine),
      runRingJobs(),
      followCallRequests(),
    ];
    return () => {
      // A call must not continue on a phone that another person now uses.
      closeCallEngine(callEngine);
      for (const end of ends) end();
    };
  },
};

/** In ms. Until the server hears that a call has ended, the other phone may stay in it. */
const settlingInterval = 5000;

export const keptCallEnds: WorkItem = {
  inputs: perPerson,
  start: () =>
    repeat(
      () => settleKeptEnds(callEngine),
      '[Calls] earlier calls could not be ended:',
      settlingInterval,
    ),
};

export const incomingCalls: WorkItem = {
  inputs: perPerson,
  start: ({ userId }) => followIncomingCalls(userId),
};

/** Android rings by itself while the app is closed, and has to know for whom. */
export const incomingCallReceiver: WorkItem = {
  inputs: ({ userId }) => [userId],
  start({ userId }) {
    callService?.setIncomingCallReceiver?.(userId).catch((error) => {
      console.warn('[Calls] closed, this phone may ring for somebody else:', error);
    });
  },
};

/** From the start on, as Android also rings while the app is closed. */
export const incomingRingtone: WorkItem = { start: followRingtonePreference };

export const terminatedCallHistory: WorkItem = {
  start: () =>
    onTerminatedHere((owner, peer) =>
      purgeLocalCallHistoryForPeer(owner, peer).catch((error) => {
        // The relationship is ended, and its calls stay hidden.
        console.warn('[Calls] history of an ended relationship could not be deleted', error);
      }),
    ),
};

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
