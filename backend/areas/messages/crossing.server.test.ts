/*
 * Tests what happens when two changes meet in the database: reading and delivery, opening a chat
 * and connecting, answering and declining a call, and many people writing to a group. The first
 * three hand an SQL statement and a client call to the crossing helper, then check the state that
 * remains. The last compares the time of writing together with that of writing in turn. Every test
 * starts with a new Ann and Bob.
 */
import { randomUUID } from 'node:crypto';

import { withClient } from '../../hosted/databases';
import { crossing } from '../../testing/crossing';
import { type Person, runDevAction, signUpPerson } from '../../testing/server';

/**
 * Sorting makes the key independent of the order of arguments: Ann and Bob give the same key as
 * Bob and Ann.
 */
const keyOf = (...people: Person[]) =>
  people
    .map(({ id }) => id)
    .sort()
    .join('_');

const openChat = ({ client }: Person, conversation_key: string) =>
  client.from('ov_conversations').insert({ conversation_key }).select('id').single();

let ann: Person;
let bob: Person;

beforeEach(async () => {
  [ann, bob] = await Promise.all([signUpPerson('Ann'), signUpPerson('Bob')]);
});

// Bob starts with two unread messages. The first is reported as read by the SQL in both rounds and
// by the client call in the second. The count must still fall by one only, from 2 to 1, and the
// late "delivered" of the first round must not undo the reading.
test('a message that is read while its delivery is reported stays read, and counts once', async () => {
  await runDevAction('people/connect', ann.id, bob.id);
  const chat = await openChat(ann, keyOf(ann, bob)).throwOnError();
  const row = { conversation_id: chat.data.id, sender_user_id: ann.id, encrypted_text: 'OV2.a.b' };
  const ids = [randomUUID(), randomUUID()];
  await ann.client
    .from('ov_messages')
    .insert(ids.map((id) => ({ ...row, id })))
    .throwOnError();
  const sql = `select orvanta_update_message_status($1, 'read')`;
  for (const p_requested_status of ['delivered', 'read']) {
    await crossing({ by: bob, sql, values: [ids[0]] }, () =>
      bob.client.rpc('orvanta_update_message_status', { p_message_id: ids[0], p_requested_status }),
    );
  }
  const { data } = await bob.client.from('ov_messages').select('status').eq('id', ids[0]).single();
  expect(data).toEqual({ status: 'read' });
  const mine = bob.client.from('ov_conversation_members').select('unread_count');
  expect((await mine.eq('user_id', bob.id).single()).data).toEqual({ unread_count: 1 });
});

test('a chat that is opened while the two connect has both of them', async () => {
  // The key is already sorted, so its halves fit low_user_id and high_user_id.
  const [low, high] = keyOf(ann, bob).split('_');
  const sql = 'insert into ov_relationships (low_user_id, high_user_id) values ($1, $2)';
  await crossing({ sql, values: [low, high] }, () => openChat(ann, keyOf(ann, bob)));
  // Read as Bob, who didn't open the chat: he must be a member himself to see the two rows.
  const { data } = await bob.client.from('ov_conversation_members').select('user_id');
  expect(data).toHaveLength(2);
});

test('a call that is answered on one device is not ended by declining it on another', async () => {
  await runDevAction('people/connect', ann.id, bob.id);
  const call_id = `call-${randomUUID()}`;
  const names = { caller_user_id: ann.id, receiver_user_id: bob.id, to_name: 'Bob' };
  const call = { call_id, room_name: call_id, call_type: 'audio', ...names };
  await ann.client.from('ov_calls').insert(call).throwOnError();
  const sql = 'select ov_answer_call($1, $2)';
  // Both sides act as Bob, like two devices of one person. The answer has to win, so the call ends
  // up as "connecting" and not "declined".
  await crossing({ by: bob, sql, values: [call_id, bob.id] }, () =>
    bob.client.rpc('ov_terminate_call', {
      ...{ p_call_id: call_id, p_final_status: 'declined', p_terminated_by: 'receiver' },
    }),
  );
  const { data } = await ann.client.from('ov_calls').select('status').single();
  expect(data).toEqual({ status: 'connecting' });
});

/** A group with a key, and this many silent members beside those who write. */
async function createGroup(writers: Person[], silent: number): Promise<string> {
  return withClient(process.env.TEST_SERVER_DATABASE ?? '', async (client) => {
    // One statement creates the group, its profile, the silent users and the memberships. The
    // phone numbers are random with 13 digits, from 7e12 up to 8e12, to make a clash between runs
    // unlikely.
    const { rows } = await client.query<{ id: string }>(
      `with conversation as (
         insert into ov_conversations (conversation_key, type) values (gen_random_uuid(), 'group')
         returning id
       ), profile as (
         insert into ov_group_profiles (conversation_id) select id from conversation
             ), others as (
         insert into ov_users (display_name, phone)
         select 'Silent', (7e12 + 1e12 * random())::bigint from generate_series(1, $2) returning id
       ), members as (
         insert into ov_conversation_members (conversation_id, user_id)
         select conversation.id, member
         from conversation, (select id from others union all select unnest($1::uuid[])) all_ (member)
       )
       select id from conversation`,
      [writers.map(({ id }) => id), silent],
    );
    const id = rows[0]?.id ?? '';
    await client.query('insert into ov_conversation_keys values ($1, 1)', [id]);
    return id;
  });
}

// Ten writers send three messages each, first in turn and then together, to a group of 30. If
// writing in turn takes 900 ms, writing together must stay below 1900 ms. A deadlock would cost
// PostgreSQL's default waiting time of one second, and would also make one of the sends throw.
test('many members of a group write at once, and keep nobody waiting', async () => {
  const writers = await Promise.all(Array.from({ length: 10 }, () => signUpPerson('Writer')));
  const group = await createGroup(writers, 20);
  const write = async ({ client, token }: Person) => {
    for (let count = 0; count < 3; count++) {
      const message = { p_client_message_id: randomUUID(), p_encrypted_text: 'OV2.a.b' };
      const rest = { p_message_type: 'text', p_metadata: {}, p_reply_to_message_id: null };
      const where = { p_session_token: token, p_conversation_id: group, p_key_version: 1 };
      await client.rpc('ov_group_send_message', { ...where, ...message, ...rest }).throwOnError();
    }
  };
  // Takes a function and not a promise, so that the clock starts before the work does.
  const timeOf = async (work: () => Promise<unknown>) => {
    const start = performance.now();
    await work();
    return performance.now() - start;
  };
  // The same one after another shows how busy this machine is.
  const inTurn = await timeOf(async () => {
    for (const writer of writers) await write(writer);
  });
  const atOnce = await timeOf(() => Promise.all(writers.map(write)));
  // PostgreSQL takes a second to notice that two statements wait for each other.
  expect(atOnce).toBeLessThan(inTurn + 1000);
});
