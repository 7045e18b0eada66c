/*
 * Checks the server's rules for private discussions by calling the group procedures directly,
 * without openSeclusion. Ann founds the group, Bob is an ordinary member and Eve is excluded. The
 * first test takes one session through its whole life, so its steps can't be reordered freely:
 * key, message, news, closing and removal each build on the state before. The second looks at
 * leaving and returning.
 */
import {
  foundGroup,
  invite,
  join,
  openPhone,
  type Phone,
  refusal,
} from '@/backend/testing/groupPhones';

test('a private discussion has its own key and is hidden from the excluded member', async () => {
  const [ann, bob, eve] = await Promise.all([openPhone('Ann'), openPhone('Bob'), openPhone('Eve')]);
  const group = await foundGroup(ann, bob, eve);
  const start = ({ groups }: Phone) =>
    groups.createGroupSeclusion({ parentConversationId: group, excludedUserIds: [eve.id] });
  // Membership is not enough to start one; the same call by Ann succeeds.
  await expect(start(bob)).rejects.toMatchObject(refusal('Only the Group Owner or an Admin'));
  const session = await start(ann);
  // No title was given, so this one comes from the server. The discussion counts as news for Bob
  // before anybody has written.
  expect(await bob.groups.listMyGroupSeclusions(group)).toEqual([
    { session_id: session, title: 'Seclusion Discussion', status: 'active', has_news: true },
  ]);
  // Eve gets an empty list and no refusal, so nothing hints at a hidden discussion.
  expect(await eve.groups.listMyGroupSeclusions(group)).toEqual([]);
  expect(await bob.groups.getGroupSeclusionParticipants(session)).toHaveLength(2);

  const recipients = await bob.groups.listSeclusionMemberCryptoKeys(session);
  expect(recipients.map((key) => key.user_id).sort()).toEqual([ann.id, bob.id].sort());
  // Every call makes a fresh key, so Bob and Ann compete for version 1 with different keys.
  const publish = (phone: Phone) =>
    phone.groups.publishSeclusionKey(
      session,
      1,
      phone.seal(phone.crypto.generateGroupKey(), recipients),
    );
  await publish(bob);
  await expect(publish(ann)).rejects.toMatchObject(refusal('already published'));
  expect(await ann.groups.getActiveSeclusionKeyVersion(session)).toBe(1);
  const envelope = await ann.groups.getMySeclusionEnvelope(session, 1, ann.deviceId);
  // Ann's envelope was sealed by Bob, which shows that the key published first is the one that
  // counts.
  expect(envelope?.sender_public_key).toBe(bob.device.publicKey);

  const send = ({ groups }: Phone, clientMessageId = 'seclusion-1') =>
    groups.sendSeclusionMessage({
      sessionId: session,
      clientMessageId,
      encryptedText: 'OV2.a.b',
      keyVersion: 1,
    });
  // Both sends use the default id "seclusion-1", as a retry would.
  await send(bob);
  await send(bob);
  const messages = await ann.groups.listSeclusionMessages(session);
  // The arrays must match in length too, so the repeated send added no second message.
  expect(messages).toMatchObject([{ sender_user_id: bob.id, encrypted_text: 'OV2.a.b' }]);
  await ann.groups.markSeclusionMessageDelivered(messages[0]?.id ?? '');
  const hasNews = async () => (await ann.groups.listMyGroupSeclusions(group))[0]?.has_news;
  // Delivered is not read: the news stays until the session is marked as read.
  expect([await hasNews(), await ann.groups.listPrivateNews()]).toEqual([true, [group]]);
  await ann.groups.markSeclusionRead(session);
  expect([await hasNews(), await ann.groups.listPrivateNews()]).toEqual([false, []]);

  const closed = refusal('This private discussion is not open to you.');
  // Eve gets the same refusal for closing as for reading, not the one about roles that Bob gets
  // below.
  for (const ask of [
    eve.groups.listSeclusionMessages,
    eve.groups.listSeclusionMemberCryptoKeys,
    eve.groups.getActiveSeclusionKeyVersion,
    eve.groups.closeGroupSeclusion,
  ]) {
    await expect(ask(session)).rejects.toMatchObject(closed);
  }
  await expect(send(eve)).rejects.toMatchObject(closed);
  await expect(bob.groups.closeGroupSeclusion(session)).rejects.toMatchObject(
    refusal('Only the Group Owner or an Admin'),
  );
  await ann.groups.closeGroupSeclusion(session);
  // A new id, so the refusal can't be mistaken for the handling of a repeated message.
  await expect(send(bob, 'seclusion-2')).rejects.toMatchObject(
    refusal('This Seclusion Discussion is closed.'),
  );
  // Losing the group also ends access to a discussion that is already closed.
  await ann.groups.removeGroupMember(group, bob.id);
  await expect(bob.groups.listSeclusionMessages(session)).rejects.toMatchObject(closed);
});

test('whoever leaves the group and comes back has left its private discussions', async () => {
  const [ann, bob, eve] = await Promise.all([openPhone('Ann'), openPhone('Bob'), openPhone('Eve')]);
  const group = await foundGroup(ann, bob, eve);
  const session = await ann.groups.createGroupSeclusion({
    ...{ parentConversationId: group, excludedUserIds: [eve.id] },
  });
  await bob.groups.leaveGroup(group);
  await invite(ann, bob, group);
  await join(bob, group);
  // Bob is a group member again here, so it is the discussion alone that refuses him.
  await expect(bob.groups.listSeclusionMessages(session)).rejects.toMatchObject(
    refusal('not open to you'),
  );
});
