/*
 * Lets the phones of several people call each other through a test server, and compares what each
 * side then sees. The tests cover who may answer, end or join a call, which pushes are sent, and
 * which open calls stand in the way of a new one. Each test signs up its own people, so calls of
 * one test don't block another. Dev actions and direct database updates bring about what would
 * otherwise take time, such as a call that expires.
 */
import { withClient } from '@/backend/hosted/databases';
import { losingAnswers } from '@/backend/testing/losingAnswers';
import { createPhone } from '@/backend/testing/phone';
import {
  askApi,
  type Person,
  runDevAction,
  sentPushes,
  signUpPerson,
} from '@/backend/testing/server';
import { untilSo } from '@/backend/testing/waiting';

/**
 * The modules are required inside the callback, so they load when `createPhone` calls it. A plain
 * import would give all phones the same module state, such as the set of acknowledged calls in
 * `recentCalls`.
 */
const openPhone = async (person: Person) => ({
  ...person,
  ...(await createPhone(person, () => ({
    ...(require('./callsRepository') as typeof import('./callsRepository')),
    ...(require('../recent/recentCalls') as typeof import('../recent/recentCalls')),
    ...(require('../phone/callServer') as typeof import('../phone/callServer')).callServer,
    ...(require('../phone/phoneEngine') as typeof import('../phone/phoneEngine')),
    ...(require('../engine/startCall') as typeof import('../engine/startCall')),
    ...(require('../engine/endCall') as typeof import('../engine/endCall')),
    ...(require('@/areas/account/profiles/presenceRecords') as typeof import('@/areas/account/profiles/presenceRecords')),
  }))),
});

type Phone = Awaited<ReturnType<typeof openPhone>>;

/** Two contacts with a phone each, and somebody else. */
async function openPhones() {
  // Only Ann and Bob become contacts. Eve stays a stranger until a test connects her.
  const people = await Promise.all(['Ann', 'Bob', 'Eve'].map(signUpPerson));
  const [ann, bob, eve] = (await Promise.all(people.map(openPhone))) as [Phone, Phone, Phone];
  await runDevAction('people/connect', ann.id, bob.id);
  return { ann, bob, eve };
}

/**
 * Keeps call ids distinct when one person calls several times in this file.
 */
let calls = 0;

const call = (from: Phone, to: Phone, roomName?: string) =>
  from.createActiveCall({
    callId: `call ${(calls += 1)} of ${from.id}`,
    roomName,
    caller: { ovUserId: from.id, name: 'Somebody important' },
    callee: { ovUserId: to.id },
    isVideo: false,
  });

/**
 * Gives just the HTTP status, which tells whether the server lets this person into the room. A
 * call's own id serves as room name where the call was created without one.
 */
const roomKey = async ({ token }: Phone, roomName: string) =>
  (await askApi('/token', { token, body: { roomName } })).status;

test('a call is answered on one phone, and over for good when it has ended', async () => {
  const { ann, bob, eve } = await openPhones();
  const { callId, ...stored } = await call(ann, bob);
  // The caller gave the name "Somebody important", yet the stored call says "Ann": the server
  // doesn't take over the name that a phone claims.
  expect(stored).toMatchObject({ status: 'dialing', fromName: 'Ann', calleeOvUserId: bob.id });
  expect(await bob.getLatestIncomingActiveCall(bob.id)).toMatchObject({ callId, fromName: 'Ann' });
  expect(await roomKey(bob, callId)).toBe(200);

  // Nobody else takes part in it, and the caller can't answer for the other person.
  expect(await eve.getActiveCall(callId)).toBeNull();
  // Answering without the right to do so gives null, whereas ending the call below rejects with an
  // error code.
  expect(await eve.answerActiveCall(callId, eve.id)).toBeNull();
  expect(await ann.answerActiveCall(callId, ann.id)).toBeNull();
  expect(await roomKey(eve, callId)).toBe(403);
  const declined = { status: 'declined', reason: 'declined', by: 'receiver' } as const;
  await expect(eve.terminateCall(callId, declined)).rejects.toMatchObject({ code: '42501' });
  await expect(ann.terminateCall(callId, declined)).rejects.toMatchObject({ code: '42501' });

  const token = await runDevAction<string>('accounts/signInOnTablet', bob.id);
  // A second sign-in of Bob, with the same user id but another token. The server has to tell his
  // two devices apart.
  const tablet = await openPhone({ ...bob, token });
  // Whoever has answered is in the call, also if the answer to that got lost.
  const answers = await losingAnswers(
    /ov_answer_call/,
    () => Promise.all([bob, tablet].map((phone) => phone.answerActiveCall(callId, bob.id))),
    1,
  );
  // The results follow the order of the phones in the array. Bob's phone gets the call although
  // the first reply was dropped; the tablet gets null, which `?.` turns into undefined.
  expect(answers.map((answer) => answer?.status)).toEqual(['connecting', undefined]);
  await expect(tablet.terminateCall(callId, declined)).rejects.toMatchObject({ code: '55000' });
  const unheard = { status: 'ended', reason: 'failed', by: 'receiver' } as const;
  // With `onlyIf`, a device that didn't answer the call gets it back unchanged instead of an
  // error, so the tablet can't hang up for Bob's phone.
  const left = await tablet.terminateCall(callId, { ...unheard, onlyIf: 'answeredHere' });
  expect(left).toMatchObject({ status: 'connecting' });
  expect(await ann.transitionActiveCall(callId, 'connected')).toMatchObject({
    status: 'connected',
  });
  expect(await ann.getLiveCallForUser(ann.id)).toMatchObject({ callId });

  // The server hears of the end later. Nobody has hung up before they talked.
  const completed = { status: 'ended', reason: 'completed', by: 'caller' } as const;
  // The reported end is a minute ago, which is before the call was connected. The server moves it
  // up to `connectedAt`, so the call lasts 0 seconds and not a negative time.
  const ended = await ann.terminateCall(callId, { ...completed, endedAt: Date.now() - 60_000 });
  expect(ended).toMatchObject({ status: 'ended', terminationReason: 'completed' });
  expect(ended?.endedAt).toBe(ended?.connectedAt);
  const late = { status: 'ended', reason: 'failed', by: 'receiver' } as const;
  // The first end stands: a later one with another status or reason changes nothing and returns
  // the stored call.
  expect(await bob.terminateCall(callId, late)).toEqual(ended);
  expect(await roomKey(bob, callId)).toBe(403);
  expect(await bob.reconcileTerminalCallsToLocalHistory(bob.id)).toEqual([ended]);
});

test('of two who call each other at once, the first wins; a call nobody heard blocks no other', async () => {
  const { ann, bob } = await openPhones();
  const first = await call(ann, bob);
  // The error carries the call that was there first, so the second caller's phone learns its id.
  await expect(call(bob, ann)).rejects.toMatchObject({ winningCall: { callId: first.callId } });

  await runDevAction('calls/expire', first.callId);
  expect(await ann.getLiveCallForUser(ann.id)).toBeNull();
  expect(await bob.answerActiveCall(first.callId, bob.id)).toBeNull();
  const second = await call(bob, ann);
  expect(await ann.getActiveCall(first.callId)).toMatchObject({ terminationReason: 'no_answer' });

  await runDevAction('calls/expire', second.callId);
  // Each expired call is reported once: the first request marks it as missed and returns it, and
  // the same request afterwards finds nothing.
  const missed = await ann.reconcileExpiredIncomingCalls(ann.id);
  expect(missed).toMatchObject([{ callId: second.callId, status: 'missed', fromName: 'Bob' }]);
  expect(await ann.reconcileExpiredIncomingCalls(ann.id)).toEqual([]);
});

/** What was sent about a call, the newest first. */
async function pushesAbout(callId: string) {
  const pushes = (await sentPushes()).filter(({ data }) => data.callId === callId);
  // Reduces a push to its type, its recipient, whether it is urgent and whether it expires. The
  // last two are read from the text of `details`.
  return pushes.map(({ data, details }) => {
    const lasts = details.includes(' until ') ? 'until it rings no more' : 'for ever';
    return [data.type, data.toUid, details.includes('urgent'), lasts];
  });
}

/** The server rings closed phones by itself. */
async function callAndRing(from: Phone, to: Phone) {
  const stored = await call(from, to);
  // The push is sent apart from the answer to the new call. Without this wait, a test could go on
  // before the phone has been rung and then see its pushes in another order.
  await untilSo(async () => (await pushesAbout(stored.callId)).length > 0);
  return stored;
}

test('a push rings closed phones once, and another ends it on those that did not answer', async () => {
  const { ann, bob } = await openPhones();
  const answered = await callAndRing(ann, bob);
  // The server has already rung Bob by now. The list below still has a single `incoming_call`, so
  // announcing the same call again sends no second push.
  await ann.announceCall(answered);
  await bob.announceEnd((await bob.answerCall(answered.callId, bob.id)) ?? answered);
  // Nobody rings for what has been answered.
  const warn = jest.spyOn(console, 'warn').mockImplementation();
  await ann.announceCall(answered);
  expect(warn).toHaveBeenCalledTimes(1);
  warn.mockRestore();
  const brief = [bob.id, true, 'until it rings no more'];
  // Both pushes go to Bob. `call_ended` reaches him although the call goes on, as his other
  // devices have to stop ringing.
  expect(await pushesAbout(answered.callId)).toEqual([
    ['call_ended', ...brief],
    ['incoming_call', ...brief],
  ]);
  const completed = { status: 'ended', reason: 'completed', by: 'receiver' } as const;
  await bob.announceEnd((await bob.terminateCall(answered.callId, completed)) ?? answered);
  // Once an answered call is over, the push goes to the other side: Bob hangs up, so Ann is told.
  expect((await pushesAbout(answered.callId))[0]?.slice(0, 2)).toEqual(['call_ended', ann.id]);

  // A phone that is off now still learns of a call that nobody took.
  const { callId } = await callAndRing(ann, bob);
  const cancelled = { status: 'cancelled', reason: 'cancelled', by: 'caller' } as const;
  const missed = await ann.terminateCall(callId, cancelled);
  if (missed) await ann.announceEnd(missed);
  expect(await pushesAbout(callId)).toEqual([
    ['call_missed', bob.id, true, 'for ever'],
    ['incoming_call', ...brief],
  ]);
});

test('a caller hears why nobody can be called, and calls left open are in nobody’s way', async () => {
  jest.spyOn(console, 'warn').mockImplementation();
  const { ann, bob, eve } = await openPhones();
  const start = (whom: Phone, name: string) =>
    ann.startCall(ann.callEngine, { contact: { ovUserId: whom.id, name }, isVideo: false });
  await expect(start(eve, 'Eve')).rejects.toThrow('no active Orvanta contact relationship');
  await bob.setPresenceStatus(bob.id, 'offline');
  await expect(start(bob, 'Bob')).rejects.toThrow('Bob is currently offline.');
  await bob.setPresenceStatus(bob.id, 'online');

  await runDevAction('people/connect', ann.id, eve.id);
  // Ann has an open call first with Eve, then with Bob. So the next call is tried both to somebody
  // else and to the very person of the open call.
  for (const whom of [eve, bob]) {
    const { callId } = await call(ann, whom);
    await expect(start(bob, 'Bob')).rejects.toThrow('already');
    // The same after this phone has hung up, of which the server has yet to hear.
    const end = { status: 'cancelled', reason: 'cancelled', by: 'caller' } as const;
    // Puts an end among those that the phone has kept for the server. The next `startCall` then
    // succeeds and the old call reads "cancelled", so the kept end has arrived before the new call
    // was judged.
    await ann.callEngine.keptEnds.set(callId, [{ ...end, callId, endedAt: Date.now() }]);
    expect(await start(bob, 'Bob')).toBe(true);
    expect(await ann.getActiveCall(callId)).toMatchObject({ status: 'cancelled' });
    // Frees the engine and the server for the next round, which would otherwise find this call
    // still open.
    await ann.endCall(ann.callEngine);
  }
});

test('whose phone is lost in a call can call somebody else, but no call ends on a bad line', async () => {
  const { ann, bob, eve } = await openPhones();
  await runDevAction('people/connect', ann.id, eve.id);
  const { callId } = await call(ann, bob);
  await bob.answerActiveCall(callId, bob.id);
  const report = { p_status: 'in_audio_call', p_call_id: callId };
  const tell = ({ client, id }: Phone) =>
    client.rpc('orvanta_write_presence', { ...report, p_user_id: id }).throwOnError();
  /** Each of them reported so many seconds ago, or never. */
  const isFree = (...seconds: number[]) =>
    withClient(process.env.TEST_SERVER_DATABASE ?? '', async (database) => {
      await database.query(
        `update ov_calls set answered_at = now() - interval '1 hour' where call_id = $1`,
        [callId],
      );
      for (const [index, { id }] of [ann, bob].entries()) {
        await database.query(
          'update people_in_calls set seen_at = now() - make_interval(secs => $1) where user_id = $2',
          [seconds[index], id],
        );
      }
    }).then(() => ann.startCall(ann.callEngine, { contact: { ovUserId: eve.id }, isVideo: false }));
  // The updates in `isFree` change only rows that exist, so both report that they are in the call
  // first.
  await Promise.all([ann, bob].map(tell));
  // Whoever isn't in it can't keep it open.
  await tell(eve);
  // Ann was seen a minute ago and Bob an hour ago. Her own recent report is enough to keep the
  // call open.
  await expect(isFree(60, 3600)).rejects.toThrow('already');
  // Bob's phone may still wait for her.
  expect(await isFree(300, 10)).toBe(true);
  const ended = await ann.getActiveCall(callId);
  expect(ended).toMatchObject({ status: 'ended', terminationReason: 'stale_recovery' });
  // The call ends when Ann was last seen, 300 seconds ago, and not at the time of the new call.
  // Rounding to minutes absorbs the few seconds that the test itself takes.
  expect(Math.round((Date.now() - Number(ended?.endedAt)) / 60_000)).toBe(5);
  await ann.endCall(ann.callEngine);
});

test('only contacts can be called, and only into a room of the own', async () => {
  const { ann, bob, eve } = await openPhones();
  // One pattern covers both refusals: the person can't be called, or the caller isn't in the room.
  const refusal = { code: '42501', message: expect.stringMatching('cannot be called|not in this') };
  await expect(call(eve, ann)).rejects.toMatchObject(refusal);
  const { roomName } = await call(ann, bob);
  await runDevAction('people/connect', eve.id, bob.id);
  // Eve and Bob are contacts by now, so what stops her is the room, which belongs to a call
  // between Ann and Bob.
  await expect(call(eve, bob, roomName)).rejects.toMatchObject(refusal);
  await runDevAction('people/connect', eve.id, ann.id);
  // Ann's first call is still open, but doesn't block this one, as it leads into the same room.
  expect(await call(ann, eve, roomName)).toMatchObject({ roomName });

  const block = { counterpartUserId: eve.id, durationMinutes: 60 };
  await askApi('/push/relationship/block', { token: bob.token, body: block });
  // They are still connected, but Bob's block for an hour outweighs that.
  await expect(call(eve, bob)).rejects.toMatchObject(refusal);
});
