/*
 * Runs the realtime server with client-library sockets and a few raw ones. Ann and Bob are signed
 * up once and shared by the tests, as are the two rooms. A test first joins its channel, then
 * writes or sends, and then waits on an `inbox` until the expected number of messages is there.
 * That order matters, because the server leaves out table changes from before a member joined.
 */
import { once } from 'node:events';
import { connect, type Socket } from 'node:net';
import type {
  RealtimeChannel,
  RealtimePostgresChangesPayload,
  SupabaseClient,
} from '@supabase/supabase-js';
import WebSocket from 'ws';

import {
  createHostedClient,
  type Person,
  serverAddress,
  sessionFrame,
  signUpPerson,
} from '../../testing/server';

const room = 1_000_001;
const otherRoom = 1_000_002;
let ann: Person;
let bob: Person;
/**
 * It is never signed up here, so its channels open but no table changes should reach it.
 */
const stranger = createHostedClient();

beforeAll(async () => {
  [ann, bob] = await Promise.all([signUpPerson('Ann'), signUpPerson('Bob')]);
  await ann.client.from('rooms').insert([
    { id: room, title: 'Live' },
    { id: otherRoom, title: 'Not asked for' },
  ]);
});

afterAll(() => {
  // The client library never stops its 10 s timer, which would keep Jest from ending.
  jest.useFakeTimers();
  // The disconnecting has to stand between the two switches of timers, so that a timer it starts
  // is a fake one.
  for (const client of [ann.client, bob.client, stranger]) void client.realtime.disconnect();
  jest.useRealTimers();
});

/** Collects messages, and lets tests wait for more. */
function inbox<Message>() {
  const messages: Message[] = [];
  // Does nothing until somebody waits. Messages that come earlier are kept in the list and counted
  // by the next `waitFor`.
  let wake = () => {};
  return {
    put(message: Message) {
      messages.push(message);
      wake();
    },
    // Gives the whole list, not just the first `count`, so a surplus message makes a match on the
    // array fail. With 0 it returns at once. One wait at a time: a second would take over `wake`.
    async waitFor(count: number) {
      while (messages.length < count) {
        await new Promise<void>((resolve) => {
          wake = resolve;
        });
      }
      return messages;
    },
  };
}

/**
 * Settles with the first status other than CLOSED. Later statuses change nothing, as a promise
 * settles once.
 */
function join(channel: RealtimeChannel): Promise<void> {
  return new Promise((resolve, reject) => {
    channel.subscribe((status, error) => {
      if (status === 'SUBSCRIBED') resolve();
      else if (status !== 'CLOSED') reject(error ?? new Error(status));
    });
  });
}

async function watchNotes(client: SupabaseClient) {
  const changes = inbox<RealtimePostgresChangesPayload<{ id: string; body: string }>>();
  const channel = client.channel('notes');
  const filter = `room_id=eq.${room}`;
  const changeFilter = { event: '*', schema: 'public', table: 'notes', filter } as const;
  // `put` works without its object because it uses only variables of `inbox`. The listener has to
  // be there before the join, which tells the server what to send.
  channel.on('postgres_changes', changeFilter, changes.put);
  await join(channel);
  return changes;
}

test('subscribers hear of the changes that they ask for and may see', async () => {
  const seenByBob = await watchNotes(bob.client);
  const notes = () => ann.client.from('notes');
  const longText = 'x'.repeat(20_000);

  // Goes first, so that it would take the first place in Bob's inbox if the filter let it through.
  await notes().insert({ room_id: otherRoom, body: 'elsewhere' });
  const added = notes().insert({ room_id: room, body: 'first' });
  const { data: note } = await added.select('id').single();
  await notes().update({ body: longText }).eq('id', note?.id);
  await notes().delete().eq('id', note?.id);

  expect(await seenByBob.waitFor(3)).toMatchObject([
    { eventType: 'INSERT', new: { body: 'first' } },
    { eventType: 'UPDATE', new: { body: longText }, old: { id: note?.id } },
    { eventType: 'DELETE', old: { id: note?.id } },
  ]);
});

// The tailor sees the deleted contact in full. Ann is named in the same row, yet neither she nor
// the stranger may hear of it, whether the row goes alone or with the account.
test('deleted rows tell nobody else who had to do with whom', async () => {
  const tailor = await signUpPerson('Tailor');
  const entry = { tailor_uid: tailor.id, id: ann.id };
  const writeDown = () => tailor.client.from('brovik_contacts').insert(entry).throwOnError();

  const everything = { event: 'DELETE', schema: 'public' } as const;
  const watchAll = async (watcher: SupabaseClient) => {
    const seen = inbox<{ table: string }>();
    await join(watcher.channel('all').on('postgres_changes', everything, seen.put));
    return seen;
  };
  const [seenByTailor, seenByAnn] = [await watchAll(tailor.client), await watchAll(ann.client)];
  const seenByStranger = await watchAll(stranger);
  await writeDown();
  await tailor.client.from('brovik_contacts').delete().match(entry).throwOnError();
  expect(await seenByTailor.waitFor(1)).toMatchObject([{ table: 'brovik_contacts', old: entry }]);
  await writeDown();
  // The account takes its rows along.
  await tailor.client.from('ov_users').delete().eq('id', tailor.id).throwOnError();
  // `afterAll` doesn't know this client, so it is disconnected here.
  void tailor.client.realtime.disconnect();
  // A marker: Ann may see this note go. As her inbox keeps the order of arrival, an earlier
  // message about the contacts would stand before it and fail the match.
  const { data: note } = await ann.client
    .from('notes')
    .insert({ room_id: room, body: 'later' })
    .select('id')
    .single();
  await ann.client.from('notes').delete().eq('id', note?.id);
  expect(await seenByAnn.waitFor(1)).toMatchObject([{ table: 'notes' }]);
  expect(await seenByStranger.waitFor(0)).toEqual([]);
});

// Each part sends one kind of broken input. The subscription at the end shows that the same server
// still delivers.
test('nobody silences the others, or the server, with nonsense', async () => {
  const address = new URL(serverAddress());
  const opened = async (token = '') => {
    const socket = new WebSocket(`ws://${address.host}/realtime/v1/websocket`);
    // An `error` event without a listener would be thrown and end the test run.
    socket.on('error', () => {});
    await once(socket, 'open');
    socket.send(sessionFrame(token));
    return socket;
  };
  const join = { table: 'notes', event: '*' };
  // In turn: a token with a control character, an event that is no string, and a filter with a
  // list of 200 values. The server has to close the socket each time.
  for (const [token, changeFilter] of [
    ['\0', join],
    ['', { ...join, event: 5 }],
    ['', { ...join, filter: `id=in.(${'x,'.repeat(200)})` }],
  ] as const) {
    const config = { postgres_changes: [changeFilter] };
    const joined = await opened(token);
    joined.send(JSON.stringify(['1', '1', 'realtime:notes', 'phx_join', { config }]));
    await once(joined, 'close');
  }
  const strange = await opened();
  // In a plain object this key would find the prototype instead of a missing entry, and adding to
  // its `metas` would throw.
  const config = { presence: { key: '__proto__' } };
  strange.send(JSON.stringify(['1', '1', 'realtime:lobby', 'phx_join', { config }]));
  strange.send(JSON.stringify(['1', '2', 'realtime:lobby', 'presence', { event: 'track' }]));
  await once(strange, 'message');
  strange.close();
  const broken = await opened();
  // Written beneath the library's framing: bytes of 0xff set reserved bits and an unknown opcode,
  // so the server can't read them as a frame.
  (broken as unknown as { _socket: Socket })._socket.write(Buffer.alloc(4, 0xff));
  await once(broken, 'close');
  const hasty = connect(Number(address.port), address.hostname);
  hasty.write('GET /nowhere HTTP/1.1\r\nHost: x\r\nConnection: Upgrade\r\nUpgrade: x\r\n\r\n');
  await once(hasty, 'connect');
  // Resets the connection instead of ending it, so the server may find it gone while it still
  // answers.
  hasty.resetAndDestroy();

  const seenByAnn = await watchNotes(ann.client);
  await ann.client.from('notes').insert({ room_id: room, body: 'still here' });
  expect(await seenByAnn.waitFor(1)).toMatchObject([{ new: { body: 'still here' } }]);
});

test('broadcasts reach the others, as JSON and as bytes', async () => {
  const received = inbox<{ payload: unknown }>();
  await join(bob.client.channel('typing').on('broadcast', { event: '*' }, received.put));
  // With `ack`, `send` waits for the server's answer, so `ok` means that the broadcast was
  // allowed.
  const channel = ann.client.channel('typing', { config: { broadcast: { ack: true } } });
  await join(channel);

  const send = (payload: object) => channel.send({ type: 'broadcast', event: 'key', payload });
  expect(await send({ letter: 'a' })).toBe('ok');
  await send(new Uint8Array([1, 2, 3]).buffer);
  const [json, bytes] = await received.waitFor(2);
  expect(json?.payload).toEqual({ letter: 'a' });
  expect([...new Uint8Array(bytes?.payload as ArrayBuffer)]).toEqual([1, 2, 3]);
});

// Bob only watches and never tracks, so his own key is in none of the lists. He syncs on joining,
// when Ann tracks, and when she leaves: [], ['ann'], [].
test('presence tells who is there', async () => {
  const presence = (key: string) => ({ config: { presence: { key } } });
  const present = inbox<string[]>();
  const seenByBob = bob.client.channel('lobby', presence('bob'));
  seenByBob.on('presence', { event: 'sync' }, () => {
    // The names are copied at each sync, because the channel's state goes on changing.
    present.put(Object.keys(seenByBob.presenceState()));
  });
  await join(seenByBob);
  const channel = ann.client.channel('lobby', presence('ann'));
  await join(channel);

  await channel.track({ mood: 'fine' });
  await ann.client.removeChannel(channel);
  expect(await present.waitFor(3)).toEqual([[], ['ann'], []]);
});
