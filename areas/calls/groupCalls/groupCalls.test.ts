/*
 * Plays group calls and invitations through on several simulated phones that share one exchange,
 * one clock and a media room in memory. The tests act through startGroupCall, inviteParticipant
 * and the phones' own answer and end, then pass time on the clock so that polls, messages and
 * timeouts take effect. They read what a person would see, such as state, notice and participant
 * list, and compare it with the endings stored at the exchange. To imitate a lost answer or a
 * refusal, a test replaces one method of a phone's server and keeps the real one to call it from
 * there.
 */
import { loseConnection, peopleIn } from '@/platform/calls/mediaRoom.memory';
import { toggleMute } from '../engine/controls';
import { capacityLabel, participantsOf } from '../engine/participants/participants';
import { openPhones } from '../engine/testing/phones';
import { inviteParticipant } from './inviteParticipant';
import { startGroupCall } from './startGroupCall';

type Phone = ReturnType<ReturnType<typeof openPhones>['openPhone']>;

const choir = { ovUserId: 'c0ffee00-0000-4000-8000-000000000001', name: 'Choir' };

const callGroup = ({ engine }: Phone, isVideo = false) =>
  startGroupCall(engine, { group: choir, isVideo });

const states = (...phones: Phone[]) => phones.map((phone) => phone.state());

/** "bob invited" */
const listOf = ({ engine }: Phone) =>
  participantsOf(engine.store.getState()).map(({ name, status }) => `${name} ${status}`);

/**
 * Given straight to terminateCall, this declines a call without that person's engine taking part.
 */
const declined = { status: 'declined', reason: 'declined', by: 'receiver' } as const;

const noticeOf = ({ engine }: Phone) => engine.store.getState().participantNotice?.text;

beforeAll(() => {
  jest.spyOn(console, 'warn').mockImplementation();
});

test('members join the call of their group when they like, until the host ends it', async () => {
  const { clock, exchange, ann, bob, openPhone } = openPhones(['ann', 'bob', 'eve', 'dan']);
  const eve = openPhone('eve');
  expect(await callGroup(ann)).toBe(true);
  expect(states(ann)).toEqual(['ringing']);
  expect(listOf(ann)).toEqual(['bob notified', 'eve notified', 'dan notified']);
  // Three members have been notified, yet the label counts 1, Ann herself, of 12.
  expect(capacityLabel(ann.engine.store.getState())).toBe('1/12(A)');

  await bob.answer();
  await clock.pass(1000);
  expect(states(ann, bob)).toEqual(['connected', 'connected']);
  expect(bob.engine.store.getState().contact).toMatchObject({ name: 'Choir', isGroup: true });
  expect(noticeOf(ann)).toBe('bob joined the call');

  // Somebody who comes late needs no open microphone to be connected.
  await toggleMute(ann.engine);
  await toggleMute(bob.engine);
  await eve.answer();
  await clock.pass(0);
  expect(states(eve)).toEqual(['connected']);

  await bob.end();
  await clock.pass(0);
  expect(noticeOf(eve)).toBe('bob left the call');
  await clock.pass(3000);
  expect(states(ann, bob, eve)).toEqual(['connected', 'idle', 'connected']);
  // Bob has left and is gone from the list. Dan's call has not run out yet, so he is still
  // notified.
  expect(listOf(ann)).toEqual(['eve joined', 'dan notified']);

  // Bob returns: his call of the group joins the running one, and rings nobody. An answer gets lost.
  const { enterGroupCall } = bob.engine.server;
  // The real method runs first, so the server does enter Bob, and then the error hides its answer.
  // enterRunningCall has to find the call again as Bob's live call and accept it because it
  // belongs to the same group.
  bob.engine.server.enterGroupCall = async (groupId) => {
    await enterGroupCall(groupId);
    throw new Error('Network request failed');
  };
  // Awaited only after the clock has been passed on, so that whatever the joining waits for on
  // that clock can happen.
  const returning = callGroup(bob);
  await clock.pass(0);
  expect(await returning).toBe(true);
  await clock.pass(12_000);
  expect(states(ann, bob, eve)).toEqual(['connected', 'connected', 'connected']);
  // Three calls to members and the one with which Bob returned. Had his return rung anybody, there
  // would be more.
  expect(exchange.endings()).toHaveLength(4);

  await ann.end();
  await clock.pass(0);
  expect(states(bob, eve)).toEqual(['ended', 'ended']);
  // In the order in which the calls began: Bob's first, which he ended himself, Eve's, Dan's,
  // which was never answered and is therefore cancelled, and Bob's second.
  expect(exchange.endings()).toEqual([
    ['ended', 'completed'],
    ['ended', 'group_call_ended'],
    ['cancelled', 'group_call_ended'],
    ['ended', 'group_call_ended'],
  ]);
  // The host finds each member's call.
  expect(new Set(ann.recent.map(({ callId }) => callId)).size).toBe(4);
});

test('a group call that nobody wants to join ends by itself', async () => {
  const { clock, exchange, ann, bob } = openPhones(['ann', 'bob', 'eve']);
  await callGroup(ann);
  const { callId } = exchange.ringingFor('bob');
  await bob.engine.server.terminateCall(callId, declined);
  // Eve's call is still within its time after 40 seconds, and past it 7 seconds later. By then one
  // call is declined and one missed, and for such mixed outcomes endIfDeserted shows "No answer"
  // instead of Bob's refusal.
  await clock.pass(40_000);
  expect(listOf(ann)).toEqual(['eve notified']);
  await clock.pass(7000);
  expect([ann.state(), ann.words()]).toEqual(['ended', 'No answer']);
  expect(exchange.endings()).toEqual([
    ['declined', 'declined'],
    ['missed', 'no_answer'],
  ]);
  // callGroup reads only the engine, so the spread phone just carries another one, from a set in
  // which Bob is alone. With himself filtered out, callMembers has nobody left to try.
  await expect(callGroup({ ...bob, engine: openPhones(['bob']).bob.engine })).rejects.toThrow(
    'There are no other active members',
  );
});

test('a member who cannot be called does not stop the call', async () => {
  const { ann, exchange } = openPhones(['ann', 'bob', 'eve', 'dan']);
  const { server } = ann.engine;
  const { createCall } = server;
  server.createCall = async (call) => {
    if (call.callee.ovUserId === 'bob') throw new Error('This person cannot be called.');
    return createCall(call);
  };
  await callGroup(ann);
  expect(listOf(ann)).toEqual(['eve notified', 'dan notified']);
  // Eve's call carries the id of the host's own call: after Bob's failure she was the next to be
  // tried as the first call, which opens the room.
  expect(exchange.ringingFor('eve').callId).toBe(ann.engine.call?.id);
});

test('a group call begins if only the answer to its first call was lost', async () => {
  const { ann } = openPhones(['ann', 'bob', 'eve']);
  const { server } = ann.engine;
  const { createCall } = server;
  // Puts the real method back before anything else, so only the first attempt loses its answer.
  // The call itself is stored, and the host must take it up instead of treating Bob as
  // unreachable.
  server.createCall = async (newCall) => {
    server.createCall = createCall;
    await createCall(newCall);
    throw new Error('Network request failed');
  };
  expect(await callGroup(ann)).toBe(true);
  expect(listOf(ann)).toEqual(['bob notified', 'eve notified']);
});

test('a host who hangs up while the members are being called leaves no phone ringing', async () => {
  const { ann, exchange, clock } = openPhones(['ann', 'bob', 'eve', 'dan']);
  const { server } = ann.engine;
  const { createCall } = server;
  server.createCall = async (call) => {
    // Ann hangs up just before Eve's call is created, and nothing waits for that. Calls that come
    // into being after the host's call is over must be taken back too, so all three end as
    // cancelled.
    if (call.callee.ovUserId === 'eve') void ann.end();
    return createCall(call);
  };
  expect(await callGroup(ann)).toBe(false);
  await clock.pass(3000);
  expect(exchange.endings().map(([status]) => status)).toEqual(Array(3).fill('cancelled'));
});

test('after two people have added a third, any of them can leave the others', async () => {
  const { clock, exchange, ann, bob, openPhone } = openPhones();
  const eve = openPhone('eve');
  await ann.call('bob');
  await bob.answer();
  await clock.pass(0);
  await inviteParticipant(ann.engine, { ovUserId: 'eve', name: 'Eve', phone: '+234' });
  await clock.pass(0);
  const [seenByAnn, seenByBob] = [ann, bob].map(({ engine }) => engine.store.getState());
  // Ann keeps the number she dialled. Bob gets an empty one, since the participant_invited message
  // leaves the number out while roRa is true, its default.
  expect(seenByAnn?.callInvitees).toMatchObject([{ phone: '+234', isNumberHidden: true }]);
  expect(seenByBob?.callInvitees).toMatchObject([{ phone: '', isNumberHidden: true }]);
  expect(noticeOf(bob)).toBe('ann is adding Eve · RoRa…');
  await eve.answer();
  await clock.pass(2000);
  expect(listOf(bob)).toEqual(['ann joined', 'eve joined']);

  await bob.end();
  await clock.pass(5000);
  expect(states(ann, bob, eve)).toEqual(['connected', 'idle', 'connected']);

  // The inviter's next call leaves the invitee's alone, who then waits for others in vain.
  await ann.end();
  await clock.pass(3000);
  await ann.call('bob');
  expect(states(ann, eve)).toEqual(['calling', 'connected']);
  await clock.pass(8000);
  expect(states(eve)).toEqual(['ended']);
  // The first two are Ann's calls to Bob and to Eve. The slice leaves out her new call to Bob,
  // which is still going on.
  expect(exchange.endings().slice(0, 2)).toEqual([
    ['ended', 'completed'],
    ['ended', 'completed'],
  ]);
});

test('whoever invites hears of a refusal, and takes back what still rings by hanging up', async () => {
  const { clock, exchange, ann, bob } = openPhones();
  await ann.call('bob');
  await bob.answer();
  await clock.pass(0);
  await inviteParticipant(bob.engine, { ovUserId: 'dan', name: 'Dan' });
  // Dan has no phone in this test. Bob placed the invitation, so his next poll notices the
  // refusal, and his invitation_ended message passes it on to Ann.
  await bob.engine.server.terminateCall(exchange.ringingFor('dan').callId, declined);
  await clock.pass(1000);
  for (const phone of [ann, bob]) {
    expect(noticeOf(phone)).toBe('Dan declined the invitation.');
    expect(listOf(phone)).toHaveLength(1);
  }
  // The new invitation has a different id, because time is part of it. Two seconds of polling see
  // the old declined call again, which must not remove Dan from the lists.
  await inviteParticipant(bob.engine, { ovUserId: 'dan', name: 'Dan' });
  await clock.pass(2000);
  for (const phone of [ann, bob]) expect(listOf(phone)).toContain('Dan invited');

  await inviteParticipant(bob.engine, { ovUserId: 'eve' });
  await bob.end();
  await clock.pass(0);
  // Skips Ann's call to Bob and Dan's declined invitation. What remains is Dan's second invitation
  // and Eve's, both unanswered when Bob hung up.
  expect(exchange.endings().slice(2)).toEqual(Array(2).fill(['cancelled', 'cancelled']));
});

test('a call stays with its people while one of them has no line, but not when they have left', async () => {
  const { clock, ann, bob, openPhone } = openPhones();
  const eve = openPhone('eve');
  await ann.call('bob');
  await bob.answer();
  await clock.pass(0);
  await inviteParticipant(ann.engine, { ovUserId: 'eve' });
  await eve.answer();
  await clock.pass(0);
  const room = ann.engine.call?.id ?? '';
  const contacts = () => [ann, bob, eve].map(({ engine }) => engine.store.getState().contact?.name);
  // Each person loses the line in turn, including those whom others have as their contact.
  // Contacts must hold both at once and after five seconds, when all three are in the room again.
  // Only Bob's real leaving moves Ann's contact on to Eve.
  for (const name of ['ann', 'bob', 'eve']) {
    loseConnection(room, name);
    expect(contacts()).toEqual(['bob', 'ann', 'ann']);
    await clock.pass(5000);
    expect(peopleIn(room)).toHaveLength(3);
    expect(contacts()).toEqual(['bob', 'ann', 'ann']);
  }
  await bob.end();
  await clock.pass(0);
  expect(contacts()[0]).toBe('eve');
});

test('invited people count for the capacity, and those who answer too late leave again', async () => {
  const { clock, ann, bob, openPhone } = openPhones();
  await ann.call('bob', true);
  await bob.answer();
  await clock.pass(0);
  const invite = (ovUserId: string, phone = ann) => inviteParticipant(phone.engine, { ovUserId });
  // Ann, Bob and four invitees make six, the limit for video. The next guest is refused although
  // none of the four has answered.
  for (const name of ['c', 'd', 'e', 'f']) await invite(name);
  await expect(invite('g')).rejects.toThrow('Video calls support up to 6 participants.');
  // The call is full for Bob too, but being in it already is checked before the capacity, so he
  // gets the more fitting message.
  await expect(invite('bob')).rejects.toThrow('This person is already in the call.');

  // Two invite at the same moment, when neither knows of the other's guest.
  bob.engine.store.setState({ callInvitees: [] });
  // With his list emptied, Bob counts only himself and Ann, so this guest passes his check.
  await invite('g', bob);
  const late = openPhone('g');
  for (const name of ['c', 'd', 'e', 'f']) await openPhone(name).answer();
  // The seventh to arrive: the four others have already filled the room, so this phone leaves
  // again and alerts its user.
  await late.answer();
  await clock.pass(0);
  expect(late.alerts).toEqual(['Video group calls support up to 6 live participants.']);
  expect(peopleIn(ann.engine.call?.id ?? '')).toHaveLength(6);
});
