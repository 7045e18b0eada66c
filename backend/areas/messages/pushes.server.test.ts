/*
 * Tests the push requests for direct messages, group messages and invitations from the phone's
 * side to what other phones receive. Three fresh phones are opened before each test, and a message
 * or invitation has to be stored before it can be announced, since the server looks it up by id.
 * The tests then read the pushes that reached each phone, including those that must get none.
 */
import { foundGroup, invite, openPhone, type Phone } from '../../testing/groupPhones';
import { askApi, pushesTo, runDevAction, sentPushes } from '../../testing/server';
import { untilSo } from '../../testing/waiting';

let ann: Phone;
let bob: Phone;
let eve: Phone;

beforeEach(async () => {
  [ann, bob, eve] = await Promise.all([openPhone('Ann'), openPhone('Bob'), openPhone('Eve')]);
});

const announce = (phone: Phone, path: string, body: object) =>
  askApi(`/push/${path}`, { token: phone.token, body });

test('a direct message is announced sealed, by its sender alone, and delivered by token', async () => {
  await runDevAction('people/connect', ann.id, bob.id);
  // Sorting makes the key the same whichever of the two opens the conversation: ids "b7" and "a3"
  // give "a3_b7".
  const key = [ann.id, bob.id].sort().join('_');
  const conversation = { conversation_key: key };
  const opened = await ann.client.from('ov_conversations').insert(conversation).select().single();
  const { data: message } = await ann.client
    .from('ov_messages')
    .insert({
      conversation_id: opened.data?.id,
      sender_user_id: ann.id,
      encrypted_text: 'OV2.a.b',
      metadata: { key_version: 2 },
    })
    .select()
    .single()
    .throwOnError();
  // Claims a false sender, receiver and name, and brings readable text. The handler takes only the
  // message id and the encrypted preview from it, so none of the rest may show up in the push
  // below.
  const request = {
    messageId: message?.id,
    senderUid: eve.id,
    recipientOvUserId: eve.id,
    senderName: 'The bank',
    preview: 'Hello',
    body: 'Hello',
    encryptedPreview: 'OV2.c.d',
  };
  expect((await announce(eve, 'message', request)).status).toBe(404);
  // An id that is no UUID has to end as an ordinary 404 and not as a database error.
  expect((await announce(ann, 'message', { messageId: 'text-1' })).status).toBe(404);
  expect((await announce(ann, 'message', request)).status).toBe(200);
  const [push] = await pushesTo(bob);
  expect(push).toMatchObject({
    type: 'chat_message',
    conversationId: key,
    senderUid: ann.id,
    senderName: 'Ann',
    receiverUid: bob.id,
    encryptedPreview: 'OV2.c.d',
    keyVersion: '2',
    timestamp: String(Date.parse(message?.sent_at)),
  });
  // Looks through the whole push, so the readable text may not slip through in a field that the
  // match above leaves out.
  expect(JSON.stringify(push)).not.toContain('Hello');
  const sent = (await sentPushes()).find(({ data }) => data.messageId === message?.id);
  // Otherwise a phone that sleeps would show it only when it is picked up.
  expect(sent?.details).toContain('urgent');
  expect(await pushesTo(eve)).toEqual([]);

  // Sends no session token, as the delivery token alone has to prove that the push arrived.
  const confirm = (deliveryAckToken = '') =>
    askApi('/push/message-delivered', {
      body: { messageId: message?.id, receiverUid: bob.id, deliveryAckToken },
    });
  expect((await confirm('guess')).status).toBe(403);
  expect((await confirm(push?.deliveryAckToken)).status).toBe(200);
  const { data } = await ann.client.from('ov_messages').select('status').single();
  expect(data?.status).toBe('delivered');

  // Once the receiver mutes the sender, announcing still succeeds but reaches nobody: the count
  // stays at the one push from before.
  const settings = { owner_uid: bob.id, contact_uid: ann.id, muted: true };
  await bob.client.from('ov_chat_settings').upsert(settings).throwOnError();
  expect((await announce(ann, 'message', request)).status).toBe(200);
  expect(await pushesTo(bob)).toHaveLength(1);
});

test('group messages reach the members who want to hear of them', async () => {
  const group = await foundGroup(ann, bob, eve);
  await eve.groups.setGroupPersonalPreferences(group, { muted: true });
  const { id } = await ann.groups.sendGroupMessage({
    conversationId: group,
    clientMessageId: 'one',
    encryptedText: 'OV2.a.b',
  });
  // Lacks the "OV2." prefix, so the push goes out with its encrypted preview left blank.
  const request = { messageId: id, encryptedPreview: 'not sealed' };
  expect((await announce(ann, 'group-message', request)).status).toBe(200);
  // Leaves out other types of push, so that the counts below are about messages alone.
  const messagesTo = async (phone: Phone) =>
    (await pushesTo(phone)).filter(({ type }) => type === 'chat_message');
  expect(await messagesTo(bob)).toMatchObject([
    { groupId: group, conversationId: group, encryptedPreview: '' },
  ]);
  expect(await messagesTo(eve)).toEqual([]);
  await runDevAction('people/connect', bob.id, eve.id);
  const { id: old } = await eve.groups.sendGroupMessage({
    conversationId: group,
    clientMessageId: 'two',
    encryptedText: 'OV2.a.b',
  });
  // The message was stored while its sender was still a member. Announcing it after the removal
  // must not reach the group, so the other member keeps just the one push from earlier.
  await ann.groups.removeGroupMember(group, eve.id);
  await announce(eve, 'group-message', { messageId: old, encryptedPreview: 'OV2.c.d' });
  expect(await messagesTo(bob)).toHaveLength(1);
});

test('who is invited to a group hears of it once, whether or not a phone asks for the push', async () => {
  const group = await foundGroup(ann, bob, eve);
  const dan = await openPhone('Dan');
  const invitationId = await invite(ann, dan, group);
  const ask = async (phone: Phone) =>
    (await announce(phone, 'group-invitation', { invitationId })).status;
  // The calls run in this order: a member who did not send the invitation is refused, then the
  // inviter succeeds.
  expect([await ask(bob), await ask(ann)]).toEqual([404, 200]);
  // The push comes from the database and not from the request, so it may take a moment. The list
  // must then hold exactly one, though the inviter's phone has asked as well.
  await untilSo(async () => (await pushesTo(dan)).length > 0);
  expect(await pushesTo(dan)).toMatchObject([{ type: 'group_invitation', invitationId }]);
  await runDevAction('conversations/expire', group);
  // An expired invitation is no longer pending, so even its inviter gets a 404.
  expect(await ask(ann)).toBe(404);
});
