/*
 * Checks on the test server who may place calls into a room, who gets a token for it and which
 * calls end with a membership or another call. openPhones signs up three people, founds their
 * group and hands back callMember, which stores one member's call in the way the app's metadata
 * describes it; mayEnter then asks for a token as one person. The phones load just the calls
 * repository and no call engine, so the tests themselves write the answers and presence that an
 * engine would.
 */
import { foundGroup, openPhoneWith } from '@/backend/testing/groupPhones';
import { askApi } from '@/backend/testing/server';
import { groupCallMetadata, groupRoomName, invitationMetadata, memberCallId } from './newCalls';

/**
 * The repository is required inside the function, so it loads when openPhoneWith asks for it and
 * not together with this test. The import type adds its types without loading anything.
 */
const openPhone = (name: string) =>
  openPhoneWith(name, () => ({
    ...(require('../records/callsRepository') as typeof import('../records/callsRepository')),
  }));

type Phone = Awaited<ReturnType<typeof openPhone>>;

/** Ann has founded a group with the others, who don't know each other. */
async function openPhones(...more: Phone[]) {
  const phones = await Promise.all(['Ann', 'Bob', 'Eve'].map(openPhone));
  const [ann, bob, eve] = phones as [Phone, Phone, Phone];
  const groupId = await foundGroup(ann, bob, eve, ...more);
  // Without a callId the call takes the room's name as its id, which marks it as the first call of
  // the room. Further calls into the same room need an id of their own, from memberCallId.
  const callMember = (from: Phone, to: Phone, roomName: string, callId = roomName) =>
    from.createActiveCall({
      callId,
      roomName,
      caller: { ovUserId: from.id },
      callee: { ovUserId: to.id },
      isVideo: false,
      metadata: groupCallMetadata({ ovUserId: groupId, name: 'Your bank' }, roomName, callId, 12),
    });
  return { ann, bob, eve, groupId, callMember };
}

const mayEnter = async ({ token }: Phone, roomName: string) =>
  (await askApi('/token', { token, body: { roomName } })).status === 200;

/**
 * PostgreSQL's code for insufficient privilege: the tests expect the database to refuse, and would
 * fail on a different error.
 */
const refusal = { code: '42501' };
const completed = { status: 'ended', reason: 'completed' } as const;

test('members call each other without being contacts, but only into rooms of their group', async () => {
  const { ann, bob, eve, groupId, callMember } = await openPhones();
  const room = groupRoomName(groupId, Date.now());
  const call = await callMember(bob, eve, room);
  // The metadata says "Your bank", yet the stored call says "Choir": the group's name does not
  // come from what the caller sends.
  expect(call).toMatchObject({ groupId, groupName: 'Choir', fromName: 'Bob' });
  await callMember(bob, ann, room, memberCallId(room, ann.id));
  expect(await bob.listPlacedCalls(bob.id, room)).toHaveLength(2);
  expect(await Promise.all([ann, bob, eve].map((phone) => mayEnter(phone, room)))).toEqual([
    true,
    true,
    true,
  ]);
  await bob.terminateCall(room, { status: 'cancelled', reason: 'cancelled', by: 'caller' });
  // Bob and Eve still share the group here. They are refused because groupRoomName did not make
  // this room's name.
  await expect(callMember(bob, eve, 'room of others')).rejects.toMatchObject(refusal);

  await eve.groups.leaveGroup(groupId);
  // One more millisecond keeps this name apart from the first room's, even if the clock has not
  // moved since.
  const next = groupRoomName(groupId, Date.now() + 1);
  await expect(callMember(bob, eve, next)).rejects.toMatchObject(refusal);
});

test('nobody enters the room of a call whose first person has deleted their account', async () => {
  const dan = await openPhone('Dan');
  const { ann, bob, eve, groupId, callMember } = await openPhones(dan);
  const room = groupRoomName(groupId, Date.now());
  await callMember(bob, eve, room);
  await callMember(bob, ann, room, memberCallId(room, ann.id));
  // Eve is the callee of the call whose id is the room's name. The client reports errors in its
  // result, so without throwOnError a failed deletion would go unnoticed.
  await eve.client.from('ov_users').delete().eq('id', eve.id).throwOnError();
  await expect(callMember(dan, ann, room)).rejects.toMatchObject(refusal);
  // Dan's own call was refused and nobody has called him, so he stays out. Ann's call, placed
  // before the deletion, still lets her in.
  expect(await Promise.all([dan, ann].map((phone) => mayEnter(phone, room)))).toEqual([
    false,
    true,
  ]);
});

test('members return to the call of their group while its host is there', async () => {
  const { ann, bob, eve, groupId, callMember } = await openPhones();
  const room = groupRoomName(groupId, Date.now());
  const toAnn = memberCallId(room, ann.id);
  await callMember(bob, eve, room);
  await callMember(bob, ann, room, toAnn);
  await ann.answerActiveCall(toAnn, ann.id);
  expect(await eve.enterGroupCall(groupId)).toBeNull();
  // Written by hand because no engine runs here to report that the host is in a call.
  await bob.client.rpc('orvanta_write_presence', {
    p_user_id: bob.id,
    p_status: 'in_audio_call',
  });
  await eve.answerActiveCall(room, eve.id);
  // One call at a time, as on another phone.
  expect(await eve.enterGroupCall(groupId)).toBeNull();
  await eve.terminateCall(room, { ...completed, by: 'receiver' });
  // Returning creates a third call in the room, with Bob as its caller although Eve asked for it.
  // It starts as connecting, so it does not ring.
  expect(await eve.enterGroupCall(groupId)).toMatchObject({
    ...{ status: 'connecting', roomName: room, parentCallId: room, groupName: 'Choir' },
    ...{ callerOvUserId: bob.id, calleeOvUserId: eve.id, toName: 'Eve' },
  });
  expect(await bob.listPlacedCalls(bob.id, room)).toHaveLength(3);
  expect(await mayEnter(eve, room)).toBe(true);
  expect(await bob.enterGroupCall(groupId)).toBeNull();

  await ann.groups.removeGroupMember(groupId, eve.id);
  expect(await mayEnter(eve, room)).toBe(false);
  expect(await mayEnter(ann, room)).toBe(true);
  await bob.groups.leaveGroup(groupId);
  expect(await ann.getActiveCall(toAnn)).toMatchObject({ status: 'ended' });
});

test('whoever was left by one person can stay with the others, who keep nobody busy', async () => {
  const { ann, bob, eve } = await openPhones();
  const place = (callee: Phone, callId: string, roomName: string, metadata = {}) =>
    ann.createActiveCall({
      callId,
      roomName,
      caller: { ovUserId: ann.id },
      callee: { ovUserId: callee.id },
      isVideo: false,
      metadata,
    });
  const room = `call of ${ann.id}`;
  await place(bob, room, room);
  await bob.answerActiveCall(room, bob.id);
  await bob.transitionActiveCall(room, 'connected');
  const added = `${room} to Eve`;
  await place(eve, added, room, invitationMetadata(room, ann.id, true));
  await eve.answerActiveCall(added, eve.id);

  await ann.terminateCall(room, { ...completed, by: 'caller' });
  // Ann's call to Bob is over, but Eve's answered call in the same room still lets Bob in.
  expect(await mayEnter(bob, room)).toBe(true);
  expect(await ann.getLiveCallForUser(ann.id)).toBeNull();
  expect(await eve.getLiveCallForUser(eve.id)).toMatchObject({ isNumberHidden: true });
  // Ann has left Eve with Bob, and can call her. Of two who call at once, the first still wins.
  const again = `another ${room}`;
  expect(await place(eve, again, again)).toMatchObject({ status: 'dialing' });
  const rival = place(eve, `${again} at once`, `${again} at once`);
  await expect(rival).rejects.toMatchObject({ winningCall: { callId: again } });
  // This was the last open call in the room, so Bob's access ends with it.
  await eve.terminateCall(added, { ...completed, by: 'receiver' });
  expect(await mayEnter(bob, room)).toBe(false);
});
