/*
 * Checks what people can do to each other on the test server once they are blocked, connected,
 * parted or strangers. Each test signs up its own people and lets them act with their own
 * sessions, by way of the API, database functions and direct table access, since a rule has to
 * hold on every one of these ways. Refusals show in statuses, error codes and messages, and in the
 * pushes that don't arrive.
 */
import { randomUUID } from 'node:crypto';

import {
  askApi,
  createHostedClient,
  type Person,
  pushesTo,
  runDevAction,
  signUpPerson,
} from '../../testing/server';

const post = ({ token }: Person, path: string, body: object) => askApi(path, { token, body });

test('a blocked person finds no other way', async () => {
  const [ann, eve, dan] = await Promise.all([
    signUpPerson('Ann'),
    signUpPerson('Eve'),
    signUpPerson('Dan'),
  ]);
  await runDevAction('people/connect', ann.id, eve.id);
  // Sorting makes the key the same from either side: ids “b” and “a” give “a_b” whoever starts the
  // chat. The typing notice further down uses it again.
  const key = [ann.id, eve.id].sort().join('_');
  const { data: chat } = await eve.client
    .from('ov_conversations')
    .insert({ conversation_key: key })
    .select()
    .single();
  // Sent while the two are still connected, because the later steps need an old message of Eve's
  // that she could try to change.
  const message = { id: randomUUID(), conversation_id: chat?.id, sender_user_id: eve.id };
  await eve.client.from('ov_messages').insert(message).throwOnError();
  const block = { counterpartUserId: eve.id, durationMinutes: 60 };
  expect((await post(ann, '/push/relationship/block', block)).status).toBe(200);

  // Taken after the block, so it holds what Ann got rightfully. The comparisons below use it as
  // their measure, and the last one covers all attempts together.
  const before = await pushesTo(ann);
  // New text in the push of an old message.
  const preview = { messageId: message.id, encryptedPreview: 'OV2.a.b' };
  expect((await post(eve, '/push/message', preview)).status).toBe(200);
  expect(await pushesTo(ann)).toEqual(before);
  const edit = (change: object) =>
    eve.client.from('ov_messages').update(change).eq('id', message.id).select('metadata');
  // PostgreSQL's code for insufficient privilege.
  expect((await edit({ encrypted_text: 'OV2.a.b' })).error?.code).toBe('42501');
  const reaction = { metadata: { reactions: { [eve.id]: 'Listen' } } };
  // Unlike the new text, this update raises no error, but its content is dropped: the row keeps
  // its key_version, which Eve didn't send, and gains no reactions.
  const [edited] = (await edit(reaction)).data ?? [];
  expect(edited?.metadata).toMatchObject({ key_version: 1 });
  expect(edited?.metadata).not.toHaveProperty('reactions');
  const typing = { conversation_id: key, user_id: eve.id, activity_type: 'typing' };
  expect((await eve.client.from('typing').insert(typing)).error?.code).toBe('42501');
  const { error } = await eve.client.rpc('ov_group_create_atomic', {
    p_session_token: eve.token,
    p_creation_token: randomUUID(),
    p_group_name: 'Listen, Ann',
    p_group_type: 'private',
    p_description: '',
    p_purpose: 'Talk to me',
    p_group_image_url: null,
    p_member_user_ids: [ann.id, dan.id],
    p_invitation_expiry_hours: 72,
  });
  // Dan has blocked nobody, yet one member who can't be invited is enough to refuse the whole
  // group.
  expect(error?.message).toBe('Ann cannot be invited at the moment.');
  // With the connection gone, Eve could ask Ann anew like a stranger. The block has to outlast the
  // relationship.
  await post(eve, '/push/relationship/disconnect', { counterpartUserId: ann.id });
  const request = { p_from_user_id: eve.id, p_to_user_id: ann.id, p_note: 'Listen' };
  const { data: sent } = await eve.client.rpc('orvanta_send_contact_request', request);
  // This function reports a refusal in its data and not as an error, so the data is what gets
  // checked.
  expect(sent).toEqual({ ok: false, error: 'This person cannot be reached at the moment.' });
  expect((await post(eve, '/push/contact-request', { recipientOvUserId: ann.id })).status).toBe(
    403,
  );
  expect(await pushesTo(ann)).toEqual(before);
});

test('a request connects its two people once, whoever says yes again, and they part once', async () => {
  const [ann, bob, eve] = await Promise.all([
    signUpPerson('Ann'),
    signUpPerson('Bob'),
    signUpPerson('Eve'),
  ]);
  const ask = ({ client, id }: Person, other: Person) =>
    client
      .rpc('orvanta_send_contact_request', { p_from_user_id: id, p_to_user_id: other.id })
      .throwOnError();
  // Both ask, and both say yes at the same time.
  await ask(ann, bob);
  await ask(bob, ann);
  const { data: requests } = await ann.client.from('ov_contact_requests').select('id, to_uid');
  const accept = async ({ client, id }: Person) => {
    const request = requests?.find(({ to_uid }) => to_uid === id);
    const answer = { p_request_id: request?.id, p_responder_user_id: id, p_action: 'accepted' };
    return (await client.rpc('orvanta_respond_contact_request', answer)).data;
  };
  // Bob answers the same request twice while Ann answers the other one. All three must get the
  // same relationshipId, whichever comes first.
  const [first, ...others] = await Promise.all([accept(ann), accept(bob), accept(bob)]);
  expect(first).toMatchObject({ ok: true, relationshipId: expect.any(String) });
  expect(others).toEqual([first, first]);
  const news = async ({ token }: Person, path: string) =>
    (await askApi(path, { token })).reply.events as unknown[];
  const acceptances = await Promise.all(
    [ann, bob].map((person) => news(person, '/push/contact-acceptances')),
  );
  // Two requests were accepted, but both people's lists together hold a single acceptance, as only
  // one relationship came of them.
  expect(acceptances.flat()).toHaveLength(1);

  // Nobody else may learn how the two are related.
  const forged = { from_uid: ann.id, to_uid: bob.id };
  expect((await eve.client.from('ov_contact_requests').insert(forged)).error?.message).toBe(
    'Sign in again to go on.',
  );
  const announce = () => post(bob, '/push/contact-request-accepted', { recipientOvUserId: ann.id });
  expect((await announce()).status).toBe(200);
  const terminate = (person: Person, { id }: Person) =>
    post(person, '/push/relationship/terminate', { counterpartUserId: id });
  const ended = { status: 200, reply: { ok: true, relationshipId: first.relationshipId } };
  expect(await terminate(ann, bob)).toEqual(ended);
  // Ending it again gives the same answer, while Bob's list below still holds one event and not
  // two.
  expect(await terminate(ann, bob)).toEqual(ended);
  expect(await news(bob, '/push/relationship-events')).toHaveLength(1);
  expect(await terminate(bob, ann)).toEqual(ended);
  expect(await news(bob, '/push/relationship-events')).toEqual([]);
  // The same call succeeded while they were connected, so it is the ending that refuses it now.
  expect((await announce()).status).toBe(403);
  expect(await accept(bob)).toMatchObject({ ok: false });
});

test('whoever was blocked after they had been asked can’t connect any more', async () => {
  const [ann, eve] = await Promise.all([signUpPerson('Ann'), signUpPerson('Eve')]);
  const request = { p_from_user_id: ann.id, p_to_user_id: eve.id };
  await ann.client.rpc('orvanta_send_contact_request', request).throwOnError();
  const block = { owner_uid: ann.id, contact_uid: eve.id, blocked: true };
  await ann.client.from('ov_chat_settings').insert(block).throwOnError();
  const requests = eve.client.from('ov_contact_requests');
  // Eve was asked and could normally accept. She writes to the table directly, past the function
  // for answering, so the rule must hold there too.
  const accepted = await requests.update({ status: 'accepted' }).eq('from_uid', ann.id);
  expect(accepted.error?.message).toBe('This person cannot be reached at the moment.');
});

test('a phone with a slow clock is seen online', async () => {
  const { client, id } = await signUpPerson('Ann');
  // The phone's time lies years back. What is stored must be within a minute of now, so it can't
  // be taken from the phone.
  const presence = { user_id: id, status: 'online', updated_at: '2020-01-01T10:00:00Z' };
  const { data } = await client.from('ov_presence').insert(presence).select().single();
  expect(Date.now() - Date.parse(data?.updated_at)).toBeLessThan(60_000);
});

test('nobody finds out which numbers are registered, or who knows whom', async () => {
  const [ann, bob, eve] = await Promise.all([
    signUpPerson('Ann'),
    signUpPerson('Bob'),
    signUpPerson('Eve'),
  ]);
  await runDevAction('people/connect', ann.id, bob.id);
  // In their names, without a session.
  const call = async (receiver: Person) => {
    const sides = { caller_user_id: ann.id, receiver_user_id: receiver.id };
    const id = randomUUID();
    const calls = createHostedClient().from('ov_calls');
    return (await calls.insert({ call_id: id, room_name: id, ...sides })).error?.message;
  };
  // Bob is connected to Ann and Eve isn't, yet both calls get the same message, so the answer
  // gives nothing away.
  expect([await call(bob), await call(eve)]).toEqual(Array(2).fill('Sign in again to go on.'));

  // Swaps the first four characters for a 0, so +2348000000000 would become 08000000000. The
  // number has to come back just as Eve typed it, with no sign that it is registered.
  const guess = { from_uid: eve.id, to_uid: ann.id, to_phone: `0${ann.phone.slice(4)}` };
  const request = eve.client.from('ov_contact_requests').insert(guess).select('to_phone').single();
  expect((await request).data).toEqual({ to_phone: guess.to_phone });

  const search = (p_query: string) =>
    // An answer that is refused counts as well.
    eve.client
      .rpc('orvanta_search_users_for_contact', { p_query, p_requester_uid: eve.id })
      .single();
  // Counts 0 to 59 make 60 different numbers. A 406 is the answer to single() when no row was
  // found, so fruitless searches use up the allowance too, and the 61st is refused although Ann's
  // number exists.
  for (let count = 0; count < 60; count++) {
    expect(await search(`+23470000000${count}`)).toMatchObject({ status: 406 });
  }
  expect(await search(ann.phone)).toMatchObject({ status: 429 });
  const change = { phone: ann.phone, purpose: 'number_change', deviceId: 'any' };
  // Eve's first try on this path is refused as well, so changing to another way of asking doesn't
  // give her a new allowance.
  expect((await post(eve, '/auth/start-call-verification', change)).status).toBe(429);
});
