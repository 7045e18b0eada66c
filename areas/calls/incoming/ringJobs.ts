import { setPresenceStatus } from '@/areas/account/profiles/presenceRecords';
import { jobRuns } from '@/base/async';
import type { CallRecord } from '@/contract/calls';
import { isInForeground } from '@/platform/app/appState';
import { callService } from '@/platform/calls/callService';
import { loadMediaClient } from '@/platform/calls/mediaRoom';
import { ringtone } from '@/platform/calls/ringtone';
import { vibrate } from '@/platform/touch/vibration';
import { serverNow } from '@/server/clock';
import { useAppStore } from '@/store/appStore';
import type { End } from '../engine/callEngine.types';
import { callEngine } from '../phone/phoneEngine';
import { getRoomToken } from '../phone/roomTokens';
import { transitionActiveCall } from '../records/callsRepository';
import { missCall, returnAsBusy } from './turnAway';

/** Starts with the call that `call` returns, and stops when that changes. */
interface RingJob {
  call: () => CallRecord | null;
  start: (call: CallRecord) => End | void;
}

const ignore = () => {};
const incoming = () => useAppStore.getState().incomingCall;

/** Stops counting down as soon as the person answers. */
const waiting = () =>
  callEngine.store.getState().switchingIncomingCall
    ? null
    : useAppStore.getState().waitingIncomingCall;

/** Not while the call is being answered. If that fails, it rings again. */
const ringing = () =>
  incoming()?.callId === callEngine.store.getState().callId ? null : incoming();

function after(time: unknown, task: () => Promise<unknown>): End {
  const timer = setTimeout(() => void task(), Number(time) - serverNow());
  return () => clearTimeout(timer);
}

/** An answered call shows its own state to others. */
async function showFree(ovUserId: string): Promise<void> {
  if (incoming() || callEngine.store.getState().callState !== 'idle') return;
  await setPresenceStatus(ovUserId, isInForeground() ? 'online' : 'away').catch(ignore);
}

const jobs: RingJob[] = [
  {
    call: ringing,
    start() {
      ringtone?.startRingtone?.().catch(ignore);
      return () => void ringtone?.stopRingtone?.().catch(ignore);
    },
  },
  {
    call: ringing,
    start: (call) => after(call.expiresAt, () => missCall(call)),
  },
  {
    call: incoming,
    start({ callId, calleeOvUserId, roomName }) {
      // Both are ready when the person answers.
      loadMediaClient().catch(ignore);
      getRoomToken(roomName).catch(ignore);
      // Tells the caller that it rings. The server refuses if the call has ended or was answered.
      transitionActiveCall(callId, 'ringing').catch(ignore);
      const showingRinging = setPresenceStatus(calleeOvUserId, 'ringing', 'ringing').catch(ignore);
      callService?.confirmIncomingCallPresented?.(callId).catch(ignore);
      return () => {
        callService?.dismissIncomingCall?.(callId).catch(ignore);
        void showingRinging.then(() => showFree(calleeOvUserId));
      };
    },
  },
  {
    call: waiting,
    start({ callId }) {
      vibrate([0, 180, 120, 180]);
      callService?.dismissIncomingCall?.(callId).catch(ignore);
      callService?.playCallWaitingTone?.().catch(ignore);
    },
  },
  {
    // The other call has ended, so this one can ring.
    call: () => (useAppStore.getState().callBusy ? null : waiting()),
    start(call) {
      const { setIncomingCall, setWaitingIncomingCall } = useAppStore.getState();
      setWaitingIncomingCall(null);
      setIncomingCall(call);
    },
  },
  {
    call: waiting,
    start: (call) => after(waiting()?.waitingUntil, () => returnAsBusy(call)),
  },
];

/** Runs the jobs of ringing and waiting calls. Returns the function that stops them. */
export function runRingJobs(): End {
  const runs = jobRuns(jobs, {
    inputsOf: ({ call }) => call() !== null && [call()?.callId],
    start({ call, start }) {
      const current = call();
      return current ? (start(current) ?? undefined) : undefined;
    },
  });
  const ends = [useAppStore.subscribe(runs.update), callEngine.store.subscribe(runs.update)];
  runs.update();
  return () => {
    for (const end of ends) end();
    runs.stop();
  };
}
