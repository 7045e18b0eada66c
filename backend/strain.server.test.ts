/*
 * Puts a server of its own under strain: bodies without end, broken input, huge pictures, slow
 * statements and sockets that want too much. Ann usually causes the trouble, and Bob stands for
 * everybody else, so several tests check that he is still served meanwhile. After each test he
 * also creates a card, which fails a test that left the server stuck even if its own checks
 * passed. Well-formed requests go through `cards`, and those that need control over headers, body
 * or local address through `send`. All tests share the server and both accounts, so what one test
 * stores stays for the next.
 */
import { once } from 'node:events';
import { request } from 'node:http';
import { deflateSync, gzipSync } from 'node:zlib';
import WebSocket from 'ws';

import { createBlankDocument } from '@/areas/cards/templates/blankDocument';
import { withClient } from './hosted/databases';
import { sendInCall } from './testing/callData';
import { startOwnServer } from './testing/ownServer';
import {
  askApi,
  createHostedClient,
  type Person,
  runDevAction,
  serverAddress,
  sessionFrame,
  signUpPerson,
} from './testing/server';

let server: Awaited<ReturnType<typeof startOwnServer>>;
let ann: Person;
let bob: Person;

beforeAll(async () => {
  server = await startOwnServer();
  process.env.TEST_SERVER_ADDRESS = server.address;
  [ann, bob] = [await signUpPerson('Ann'), await signUpPerson('Bob')];
  await runDevAction('people/connect', ann.id, bob.id);
});
afterAll(() => server.stop());

/** Whatever happened before it, the server answers others, and creates cards for them. */
afterEach(async () => {
  expect(await createCard(bob, {})).toMatchObject({ status: 200 });
});

const cards = (person: Person, path: string, body?: object) =>
  askApi(`/media/bcg/v1/${path}`, { token: person.token, body });

/**
 * The change replaces whole fields of the blank document, not parts of them: whoever passes
 * `faces` has to pass every face.
 */
const createCard = (person: Person, change: object) =>
  cards(person, 'cards', { ...createBlankDocument(), ...change });

interface Sent {
  method?: string;
  headers?: Record<string, string | number>;
  body?: string;
  from?: string;
}

/** Sends what `fetch` wouldn't, and returns the status and the text. */
async function send(path: string, { method = 'POST', headers, body, from }: Sent) {
  const sent = request(serverAddress() + path, {
    method,
    localAddress: from,
    headers: { authorization: `Bearer ${ann.token}`, 'x-orvanta-session': ann.token, ...headers },
  });
  // Without a body, only the headers leave and the request stays open, so the server has to answer
  // before any content arrives.
  if (body === undefined) sent.flushHeaders();
  else sent.end(body);
  const [response] = await once(sent, 'response');
  const text = (await response.toArray()).join('');
  // Ends a request whose promised body never came; its connection would otherwise stay open.
  sent.destroy();
  return { status: response.statusCode as number, text };
}

test.each([
  '/rest/v1/notes',
  '/rest/v1/rpc/anything',
  '/storage/v1/object/pictures/film.mp4',
  '/realtime/v1/api/broadcast',
  '/functions/v1/greet',
  '/api/form/x',
  '/api/anything',
  '/clouds/google/upload/files',
  '/dev/accounts/create',
])('%s reads no endless body', async (path) => {
  // Announces 10^12 bytes and sends none of them. A server that waited for the body before it
  // checked the size would never answer.
  const headers = { 'content-length': 1e12, 'content-type': 'application/json' };
  expect(await send(path, { headers })).toMatchObject({ status: 413 });
});

/**
 * Valid JSON, but 40,000 arrays deep, which can exhaust the stack of code that walks it
 * recursively. The slice from 39,600 to 40,400 used below keeps 400 opening and 400 closing
 * brackets, so it is valid as well, and its 800 characters stay below the `maxBody` of 1000 of
 * that path.
 */
const nested = `${'['.repeat(40_000)}${']'.repeat(40_000)}`;
const json = { 'content-type': 'application/json' };
const form = { 'content-type': 'multipart/form-data; boundary=x' };
const part = (disposition: string, content: string) =>
  `--x\r\nContent-Disposition: form-data; ${disposition}\r\n\r\n${content}\r\n`;
/**
 * The first field holds `1`, a line break and `x: y`. Copied into a header as it is, it would
 * begin a second header named `x`. The second part is the file, so that the upload is otherwise
 * complete.
 */
const keptFor = `${part('name="cacheControl"', '1\r\nx: y')}${part('name=""; filename="a"', 'a')}--x--`;

test.each<[string, string, Sent]>([
  ['nested JSON for a table', '/rest/v1/rooms', { headers: json, body: `{"settings":${nested}}` }],
  [
    'nested JSON for a path',
    '/api/echo/x',
    { method: 'PUT', headers: json, body: nested.slice(39_600, 40_400) },
  ],
  ['a broken form', '/api/form/x', { headers: form, body: 'no form' }],
  [
    'a broken form with a file',
    '/storage/v1/object/pictures/a',
    { headers: form, body: 'no form' },
  ],
  ['a line break in a header', '/storage/v1/object/pictures/b', { headers: form, body: keptFor }],
])('%s is refused as unreadable', async (_what, path, sent) => {
  // A 400 shows that the failure was recognised as the sender's. Anything unforeseen would end as
  // a 500.
  expect(await send(path, sent)).toMatchObject({ status: 400 });
});

test('an edit of a card changes nothing but the card', async () => {
  const { reply } = await createCard(ann, {});
  const { id } = reply.card as { id: string };
  const edit = (operation: string) =>
    send(`/api/media/bcg/v1/cards/${id}/editor-session`, {
      headers: json,
      body: `{"expectedEditRevision":1,"operation":${operation}}`,
    });
  // Each plain object inherits `__proto__` and `constructor`, so a mere lookup by these names
  // finds something. They have to be refused as unknown sides and edges. All three edits can
  // expect revision 1, since a refused edit leaves the card as it was.
  for (const operation of [
    '{"action":"set-background","color":"#000000","side":"__proto__"}',
    '{"action":"duplicate-side","side":"front","fromSide":"__proto__","confirmReplace":true}',
    '{"action":"align","side":"front","edge":"constructor"}',
  ]) {
    expect(await edit(operation)).toMatchObject({ status: 422 });
  }
});

/** Black, one bit for each pixel. */
function hugePicture(side: number): Buffer {
  // A PNG chunk is the length, the type, the data and a checksum. The length counts only the data,
  // while the checksum covers the type too. Gzip ends with its checksum and the size, four bytes
  // each, so the checksum starts 8 bytes before the end. It is little-endian there and big-endian
  // in a PNG.
  const chunk = (type: string, data: Buffer) => {
    const content = Buffer.concat([Buffer.from(type), data]);
    const [length, check] = [Buffer.alloc(4), Buffer.alloc(4)];
    length.writeUInt32BE(data.length);
    // Both formats have the same checksum.
    check.writeUInt32BE(gzipSync(content).readUInt32LE(gzipSync(content).length - 8));
    return Buffer.concat([length, content, check]);
  };
  // Width and height take four bytes each, then comes the bit depth of 1. The remaining bytes stay
  // zero, which means greyscale without interlacing.
  const header = Buffer.alloc(13);
  header.writeUInt32BE(side, 0);
  header.writeUInt32BE(side, 4);
  header.writeUInt8(1, 8);
  // Each row is a filter byte and one byte for 8 pixels, so `side` has to be a multiple of 8. For
  // 10,000 that is 1,251 bytes a row and 12,510,000 in all. As they are all zero, they shrink to a
  // tiny upload that still unpacks to 100 million pixels.
  const pixels = deflateSync(Buffer.alloc(side * (side / 8 + 1)));
  // As `latin1`, `\x89` stays a single byte; UTF-8 would make two of it and break the signature.
  const start = Buffer.from('\x89PNG\r\n\x1a\n', 'latin1');
  return Buffer.concat([
    start,
    chunk('IHDR', header),
    chunk('IDAT', pixels),
    chunk('IEND', pixels.subarray(0, 0)),
  ]);
}

test('others are answered while huge pictures and blurred cards are drawn', async () => {
  const uploaded = await fetch(`${serverAddress()}/api/media/bcg/v1/assets`, {
    method: 'POST',
    headers: { authorization: `Bearer ${ann.token}`, 'content-type': 'image/png' },
    body: new Uint8Array(hugePicture(10_000)),
  });
  const { asset } = (await uploaded.json()) as { asset: { id: string } };

  const blank = createBlankDocument();
  const [layer] = blank.faces.front.layers;
  // Forty shapes, each as large as the card and heavily blurred, make the drawing slow although
  // the document is small. The number is padded to 11 digits so that each id is a UUID of its own:
  // 7 ends in `100000000007`.
  const elements = Array.from({ length: 40 }, (_, number) => ({
    ...{ id: `bc020000-0000-4020-8020-1${String(number).padStart(11, '0')}`, layerId: layer?.id },
    ...{ kind: 'shape', shape: 'rect', fill: '#FF0000', blurRadius: 400 },
    ...{ x: 0, y: 0, width: 4000, height: 4000 },
  }));
  const faces = { ...blank.faces, front: { ...blank.faces.front, elements } };
  const { reply } = await createCard(ann, {
    faces,
    dimensions: { width: 4000, height: 4000, unit: 'px' },
  });
  const { id } = reply.card as { id: string };

  // Records the order in which replies arrive. Both drawings are under way before Bob's first
  // request.
  const answered: string[] = [];
  const drawing = [
    // Each person has one drawing at a time.
    cards(ann, `assets/${asset.id}/palette`),
    send(`/api/media/bcg/v1/cards/${id}/export-file`, {
      headers: json,
      body: '{"format":"pdf","side":"both"}',
    }),
  ].map(async (reply) => {
    const { status } = await reply;
    answered.push('drawn');
    return status;
  });
  // Bob asks one request after another, so a server blocked by drawing would hold up his next
  // reply and let a `drawn` in between.
  for (let count = 0; count < 10; count++) {
    await cards(bob, 'cards');
    answered.push('asked');
  }
  const [palette, file] = await Promise.all(drawing);
  // On a busy machine, the picture may take too long as well.
  expect([200, 422]).toContain(palette);
  // The export has to be given up, not finished: 422 is the reply for a drawing that takes too
  // long.
  expect(file).toBe(422);
  // All ten of Bob's replies have to come before either drawing is answered.
  expect(answered.slice(0, 10)).toEqual(Array(10).fill('asked'));
});

test('asking for codes takes up no number for its owner', async () => {
  const ask = async (from: string) => {
    const body = JSON.stringify({ phone: ann.phone, deviceId: 'any', makProtocolVersion: 1 });
    return (await send('/api/auth/start-call-verification', { headers: json, body, from })).status;
  };
  // Twenty requests at once from one address, all for Ann's number, have to run into the limit.
  // The same number must still get a code from another address, so the limit has to count against
  // the one who asks and not against the number.
  const statuses = await Promise.all(Array.from({ length: 20 }, () => ask('127.0.0.2')));
  expect(statuses).toContain(429);
  expect(await ask('127.0.0.1')).toBe(200);
});

const staffStatus = { headers: json, body: '{"action":"native_tban_status"}' };

// `prepare` runs before the lock is taken and returns a function that sends the requests. Signing
// people up later could itself wait for the lock.
test.each([
  {
    what: 'slow statements of several phones',
    lock: 'select pg_advisory_xact_lock(1)',
    async prepare() {
      const others = await Promise.all(['Cid', 'Dan', 'Eve', 'Fay'].map(signUpPerson));
      const known = [ann, ...others].map(({ client }) => client);
      // From here on, the server knows these sessions.
      for (const client of known) await client.rpc('do_nothing').throwOnError();
      const invented = known.map((_, number) => createHostedClient(`invented ${number}`));
      // Five known and five invented sessions, each four times, make 40 requests that all wait for
      // lock 1.
      const clients = Array.from({ length: 4 }, () => [...known, ...invented]).flat();
      return () => clients.map((client) => client.rpc('wait_for_lock', { p_lock: 1 }));
    },
    done: { error: null },
  },
  {
    what: 'many slow requests of one phone',
    lock: 'lock table commander_users',
    prepare: async () => () =>
      Array.from({ length: 20 }, () => send('/functions/v1/cc-staff-security', staffStatus)),
    done: { status: 200 },
  },
])('$what keep nobody else waiting', async ({ lock, prepare, done }) => {
  const ask = await prepare();
  const answers = await withClient(server.database, async (holder) => {
    // Both locks last until the transaction ends, so the statements stay stuck until the rollback
    // below.
    await holder.query(`begin; ${lock}`);
    const asked = Promise.all<object>(ask());
    const held = `select from pg_locks where not granted and database =
      (select oid from pg_database where datname = current_database())`;
    // Goes on once six statements wait for a lock, so that Bob meets a server under load. If the
    // server let fewer than six of them reach the database at a time, this would loop until the
    // test times out.
    while (((await holder.query(held)).rowCount ?? 0) < 6);
    // With all connections taken, these would last until the slow statements fail.
    await bob.client.rpc('do_nothing').throwOnError();
    expect(await cards(bob, 'cards')).toMatchObject({ status: 200 });
    // Frees the stuck statements. It has to come before `asked` is returned, because that promise
    // can't settle while the lock is held.
    await holder.query('rollback');
    return asked;
  });
  // Having to wait is fine, but none of the held requests may fail.
  for (const answer of answers) expect(answer).toMatchObject(done);
});

test('a socket without a session may not broadcast', async () => {
  const socket = new WebSocket(`${serverAddress()}/realtime/v1/websocket`);
  await once(socket, 'open');
  // Takes the next message as the reply, which works because only one question is open at a time.
  const ask = async (event: string, payload: object) => {
    socket.send(JSON.stringify(['1', '1', 'realtime:lobby', event, payload]));
    return String((await once(socket, 'message'))[0]);
  };
  // With `ack`, the client asks for a reply to its broadcasts too; without one, the second `ask`
  // might wait forever.
  await ask('phx_join', { config: { broadcast: { ack: true } } });
  expect(await ask('broadcast', { event: 'x', payload: {} })).toContain('not allowed');
  socket.close();
});

test('the phones of one account follow no endless number of rows', async () => {
  const follow = async () => {
    const socket = new WebSocket(`${serverAddress()}/realtime/v1/websocket`);
    await once(socket, 'open');
    socket.send(sessionFrame(ann.token));
    const wanted = { event: '*', schema: 'public', table: 'notes', filter: 'place=eq.1' };
    // The same wish 1,500 times. One socket may have that many, but two of one account, 3,000
    // together, may not.
    const config = { postgres_changes: Array(1500).fill(wanted) };
    socket.send(JSON.stringify(['1', '1', 'realtime:notes', 'phx_join', { config }]));
    // Whichever comes first decides: a message means that the server accepted the wishes, a close
    // that it refused them.
    const isFollowing = await Promise.race([
      once(socket, 'message').then(() => true),
      once(socket, 'close').then(() => false),
    ]);
    return { socket, isFollowing };
  };
  const first = await follow();
  // The first socket has to stay open meanwhile, since the limit is on what the account follows at
  // the same time.
  expect([first.isFollowing, (await follow()).isFollowing]).toEqual([true, false]);
  first.socket.close();
});

test('without a session nobody sends large requests', async () => {
  // Repeating the text zero times keeps the reply empty, so that only the size of the request
  // matters.
  const ask = ({ client }: Pick<Person, 'client'>) =>
    client.rpc('repeat_text', { p_text: 'x'.repeat(200_000), p_times: 0 });
  expect((await ask(bob)).status).toBe(200);
  expect((await ask({ client: createHostedClient() })).status).toBe(413);
  // A made-up session has to count as none; otherwise any header would raise the limit.
  expect((await ask({ client: createHostedClient('made up') })).status).toBe(413);
});

test('a socket takes no endless message', async () => {
  const socket = new WebSocket(`${serverAddress()}/realtime/v1/websocket`);
  await once(socket, 'open');
  socket.send('x'.repeat(5_000_000));
  // 1009 is the WebSocket code for a message that is too big.
  expect((await once(socket, 'close'))[0]).toBe(1009);
});

test('nonsense in a call hurts nobody, and the token ends with the call', async () => {
  const room = `call-${Date.now()}`;
  const names = { caller_user_id: ann.id, receiver_user_id: bob.id, to_name: 'Bob' };
  const call = { call_id: room, room_name: room, call_type: 'audio', ...names };
  await ann.client.from('ov_calls').insert(call).throwOnError();
  const { reply } = await askApi('/token', { token: ann.token, body: { roomName: room } });
  // Opens a new socket with the same token each time, so the second attempt below shows whether
  // the token outlived the call.
  const enter = () => new WebSocket(`${serverAddress()}/rtc?access_token=${reply.token}`);

  // Neither message is a packet the server could read: one is text, the other breaks off within
  // its first number, as each byte of 255 announces another.
  await sendInCall(enter(), ['text', Buffer.from([255, 255, 255])]);

  const end = { p_call_id: room, p_final_status: 'cancelled', p_terminated_by: 'caller' };
  const why = { p_reason: 'cancelled', p_actor_uid: ann.id };
  await ann.client.rpc('ov_terminate_call', { ...end, ...why }).throwOnError();
  // A refused handshake shows up as an `error` event that names the status, so the test waits for
  // that instead of `open`.
  const [error] = await once(enter(), 'error');
  expect(String(error)).toContain('401');
});

// The second type begins like a picture, so a check of only its beginning would let the browser
// open the page.
test.each(['text/html', 'image/png, text/html'])(
  'a stored %s is saved, not opened',
  async (contentType) => {
    const pictures = ann.client.storage.from('pictures');
    await pictures.upload(contentType, Buffer.from('<h1>Sign in</h1>'), { contentType });
    const { headers } = await fetch(pictures.getPublicUrl(contentType).data.publicUrl);
    expect(headers.get('content-disposition')).toMatch(/^attachment/);
  },
);
