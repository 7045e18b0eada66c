/*
 * Runs the receiving side of calls on Bob's phone against the test server, from the stored call to
 * the ringing, waiting or missed one in his app. openPhones gives each person a separately loaded
 * app, but starts the ring jobs and the following of incoming calls for Bob alone; Ann and Eve act
 * through their repositories. Changes reach Bob with a delay, so the tests wait with until for a
 * state of a store and with untilSo for what the server holds, instead of checking at once.
 */
import { createPhone } from '@/backend/testing/phone';
import { runDevAction, sentPushes, signUpPerson } from '@/backend/testing/server';
import { until, untilSo } from '@/backend/testing/waiting';
import { memoryRoomToken } from '@/platform/calls/mediaRoom.memory';

/**
 * The modules are required when createPhone calls this, not when the test file loads. Where two
 * modules export the same name, the later one in this list wins.
 */
const loadApp = () => ({
  ...(require('./incomingCalls') as typeof import('./incomingCalls')),
  ...(require('./ringJobs') as typeof import('./ringJobs')),
  ...(require('../records/callsRepository') as typeof import('../records/callsRepository')),
  ...(require('@/areas/account/profiles/presenceRecords') as typeof import('@/areas/account/profiles/presenceRecords')),
  ...(require('../engine/callEnds') as typeof import('../engine/callEnds')),
  ...(require('../recent/recentCalls') as typeof import('../recent/recentCalls')),
  ...(require('../phone/phoneEngine') as typeof import('../phone/phoneEngine')),
  ...(require('@/platform/calls/callService') as typeof import('@/platform/calls/callService.memory')),
  ...(require('@/platform/app/application') as typeof import('@/platform/app/application')),
  supabase: (require('@/server/client') as typeof import('@/server/client')).supabase,
  store: (require('@/store/appStore') as typeof import('@/store/appStore')).useAppStore,
});

let ends: (() => void)[] = [];
// Stops the ring jobs, the following of calls and the realtime connection, which would otherwise
// go on working during the next test.
afterEach(() => ends.forEach((end) => end()));

/** Bob's phone takes calls, and Ann and Eve can call him. */
async function openPhones() {
  const people = await Promise.all(['Ann', 'Bob', 'Eve'].map(signUpPerson));
  const [ann, bob, eve] = await Promise.all(
    people.map(async (person) => ({ ...person, ...(await createPhone(person, loadApp)) })),
  );
  if (!ann || !bob || !eve) throw new Error('Somebody has no phone.');
  // Ann and Eve are each connected with Bob, but not with each other.
  for (const { id } of [ann, eve]) await runDevAction('people/connect', id, bob.id);
  const call = async (from: typeof ann) => {
    const caller = { ovUserId: from.id };
    const callId = `call of ${from.id} at ${Date.now()}`;
    return from.createActiveCall({ callId, caller, callee: { ovUserId: bob.id }, isVideo: false });
  };
  ends = [
    bob.runRingJobs(),
    bob.followIncomingCalls(bob.id),
    () => void bob.supabase.realtime.disconnect(),
  ];
  return { ann, bob, eve, call };
}

test('during a call the latest caller waits, and rings when it has ended', async () => {
  const { ann, bob, eve, call } = await openPhones();
  // Makes Bob's phone behave as during a call, without there being one.
  bob.store.getState().setCallBusy(true);
  const first = await call(ann);
  await until(bob, ({ waitingIncomingCall }) => waitingIncomingCall?.callId === first.callId);
  // Without a choice by the person, a caller may wait as long as the call itself lasts.
  expect(bob.store.getState().waitingIncomingCall?.waitingUntil).toBe(first.expiresAt);

  // Only one caller can wait. Eve's call takes the place of Ann's, which ends as busy, as checked
  // at the end.
  const second = await call(eve);
  await until(bob, ({ waitingIncomingCall }) => waitingIncomingCall?.callId === second.callId);
  bob.store.getState().setCallBusy(false);
  await until(bob, ({ incomingCall }) => incomingCall?.callId === second.callId);
  expect(bob.store.getState().waitingIncomingCall).toBeNull();

  // The caller gives up.
  await eve.terminateCall(second.callId, {
    status: 'cancelled',
    reason: 'cancelled',
    by: 'caller',
  });
  await until(bob, ({ incomingCall }) => incomingCall === null);
  expect(await ann.getActiveCall(first.callId)).toMatchObject({ terminationReason: 'busy' });
  // Nothing rings or waits any more, so Bob's presence has to return to online by itself.
  await untilSo(async () => (await eve.getPresence(bob.id))?.status === 'online');
});

test('people choose how long others wait during a call', async () => {
  const { ann, bob, eve, call } = await openPhones();
  const { setCallBusy, setCallWaitingMode, setCallWaitingSeconds } = bob.store.getState();
  setCallBusy(true);
  setCallWaitingMode('busy_after_delay');
  setCallWaitingSeconds(10);
  const { expiresAt } = await call(ann);
  await until(bob, ({ waitingIncomingCall }) => waitingIncomingCall !== null);
  const waitingUntil = Number(bob.store.getState().waitingIncomingCall?.waitingUntil);
  // With 10 seconds of waiting, Ann's wait ends more than 20 seconds before her call would expire.
  expect(Number(expiresAt) - waitingUntil).toBeGreaterThan(20_000);

  // The new mode applies to the calls that follow. Eve is turned away at once, and Ann keeps
  // waiting under the choice made before.
  setCallWaitingMode('always_busy');
  const { callId } = await call(eve);
  await untilSo(async () => (await eve.getActiveCall(callId))?.status === 'missed');
  expect(bob.store.getState().waitingIncomingCall?.callerOvUserId).toBe(ann.id);
  const listed = async () => (await bob.loadLocalCallHistory(bob.id)).map((one) => one.callId);
  await untilSo(async () => (await listed()).includes(callId));
  // Eve's missed call is the first entry, although it never rang or waited on Bob's phone.
  const [missed] = await bob.exportLocalCallHistory(bob.id);
  expect(missed).toMatchObject({ call_id: callId, missed: true, direction: 'incoming' });
});

test('a caller’s restart ends the ringing, but not the call of another tab', async () => {
  const { ann, bob, call } = await openPhones();
  const { callId } = await call(ann);
  await until(bob, ({ incomingCall }) => incomingCall?.callId === callId);
  const end = { status: 'ended', reason: ann.INTERRUPTED, by: 'caller' } as const;
  // Leaves behind the end that a cut-off app would have kept for its next start. settleKeptEnds
  // works through these.
  await ann.callEngine.keptEnds.set(callId, [{ ...end, callId, endedAt: Date.now() }]);
  // In a browser.
  ann.application.apiLevel = null;
  await ann.settleKeptEnds(ann.callEngine);
  // Without an API level the interrupted end is not carried out, since another tab may still hold
  // the call.
  expect(await ann.getActiveCall(callId)).toMatchObject({ terminatedBy: null });

  ann.application.apiLevel = 34;
  // The same kept end is carried out now, so the browser's run must have left it in place. It says
  // "ended", but nobody had answered, so the call is stored as cancelled.
  await ann.settleKeptEnds(ann.callEngine);
  await until(bob, ({ incomingCall }) => incomingCall === null);
  expect(await ann.getActiveCall(callId)).toMatchObject({ status: 'cancelled' });
});

/** Waits for the push that ends the ringing on a person's other phones. */
async function untilSilenced(toUid: string, callId: string): Promise<void> {
  // Matches both person and call, because pushes for earlier calls remain among those sent.
  await untilSo(async () =>
    (await sentPushes()).some(
      ({ data }) => data.type === 'call_ended' && data.toUid === toUid && data.callId === callId,
    ),
  );
}

test('what people choose on Android’s own call screens happens in the app', async () => {
  const { ann, bob, call } = await openPhones();
  let choice: Record<string, unknown> | null = null;
  // Stands in for the native side: it reports the choice on each look until the app acknowledges
  // that same action. An acknowledgement for a different action leaves the choice pending.
  Object.assign(bob.callService, {
    peekPendingCallAction: async () => choice,
    acknowledgePendingCallAction: async (_callId: string, action: string) => {
      if (choice?.action === action) choice = null;
    },
  });
  // The choice must be set before the report, which makes the app look for it.
  const choose = (callId: string, action: string) => {
    choice = { callId, action, cameraEnabled: true };
    bob.reportPendingCallAction();
  };

  const { callId } = await call(ann);
  choose(callId, 'decline');
  await untilSo(async () => (await ann.getActiveCall(callId))?.status === 'declined');
  await untilSilenced(bob.id, callId);

  // The media room is in memory here, so the engine gets a token made for it and not the server's.
  bob.callEngine.server.getRoomToken = async (room) => memoryRoomToken({ room, identity: bob.id });
  const next = await call(ann);
  choose(next.callId, 'answer');
  await until(bob.callEngine, ({ callState }) => callState === 'connecting');
  expect(bob.callEngine.store.getState().callId).toBe(next.callId);
  await untilSilenced(bob.id, next.callId);
  choose('', 'terminal');
  await until(bob.callEngine, ({ callState }) => callState === 'idle');
  // Bob's engine was still connecting when the call ended, which gives this reason. As the one
  // called, he is the receiver.
  await untilSo(async () => (await ann.getActiveCall(next.callId))?.terminatedBy === 'receiver');
  expect(await ann.getActiveCall(next.callId)).toMatchObject({
    terminationReason: 'user_ended_connecting',
  });
});
