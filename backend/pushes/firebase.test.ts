/*
 * Runs `PushService` and `openFirebase` against a local HTTP server, which records what it
 * receives for the test to compare. Signing in leads there as well, and the database is an object
 * with a single `query`. The one test goes in two steps that share these records: first retries
 * and lost tokens, then the form of chats and calls.
 */
import { generateKeyPairSync } from 'node:crypto';
import { once } from 'node:events';
import { createServer, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { text } from 'node:stream/consumers';
import { GoogleAuth } from 'google-auth-library';

import type { Database } from '../hosted/database';
import { openFirebase } from './firebase';
import { PushService } from './pushService';

type Answer = [status: number, body?: object, headers?: Record<string, string>];

/** Stands in for Google: signs the server in, and answers each message by the token that it goes to. */
async function openStandIn(answers: Record<string, Answer[]>) {
  // Refused attempts are recorded, too, so a retry shows up as a second entry.
  const messages: { token: string }[] = [];
  const requests: string[] = [];
  const server = createServer(async (request, response) => {
    const body = await text(request);
    requests.push(`${request.url} ${request.headers.authorization}`);
    const reply = (status: number, fields: object = {}, headers = {}) =>
      response
        .writeHead(status, { 'content-type': 'application/json', ...headers })
        .end(JSON.stringify(fields));
    if (request.url === '/token') return reply(200, { access_token: 'pass', expires_in: 3600 });
    const { message } = JSON.parse(body);
    messages.push(message);
    // Each token has its own queue of answers, and each attempt takes one. Without a queue, or
    // once it is empty, the answer is 200.
    return reply(...(answers[message.token]?.shift() ?? [200]));
  });
  // Port 0 lets the system choose a free one, so the address is known only once the server
  // listens.
  server.listen(0, '127.0.0.1');
  await once(server, 'listening');
  const address = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  // The library signs its request for a token, so the key must be a real one, though nothing here
  // checks the signature.
  const { privateKey } = generateKeyPairSync('rsa', {
    modulusLength: 2048,
    publicKeyEncoding: { type: 'spki', format: 'pem' },
    privateKeyEncoding: { type: 'pkcs8', format: 'pem' },
  });
  const account = new GoogleAuth({
    projectId: 'orvanta',
    credentials: { client_email: 'server@orvanta', private_key: privateKey },
    scopes: 'any',
    clientOptions: {
      transporterOptions: {
        // Whatever address the library asks for, the request ends up at `/token`.
        fetchImplementation: (_url, init) => fetch(`${address}/token`, init as RequestInit),
      },
    },
  });
  return { server, messages, requests, firebase: openFirebase(address, account) };
}

let server: Server | undefined;
afterEach(() => {
  // `fetch` keeps connections open for reuse, and these could hold up the closing.
  server?.closeAllConnections();
  server?.close();
});

const gone = { error: { details: [{ errorCode: 'UNREGISTERED' }] } };

test('phones get pushes through Firebase, again after a failure, until their token is gone', async () => {
  jest.spyOn(console, 'error').mockImplementation();
  // The last token has no prefix, and the messages expected below don't include it.
  const tokens = ['ada:phone', 'ada:tablet', 'ada:lost', '8a3f0c1e-7a52-4d0e-9a5e-1f2b3c4d5e6f'];
  // A `retry-after` of 0 counts as no pause, so `send` waits its usual first second, and the
  // tablet's second attempt succeeds.
  const google = await openStandIn({
    'ada:tablet': [[503, {}, { 'retry-after': '0' }], [200]],
    'ada:lost': [[404, gone]],
  });
  server = google.server;
  const forgotten: unknown[] = [];
  const database = {
    query: async (sql: string, values: unknown[]) => {
      // The values of each update are kept, to show that only the lost token is given up.
      if (sql.startsWith('update')) forgotten.push(...values);
      return tokens.map((token) => ({ token }));
    },
  } as unknown as Database;
  const pushes = new PushService(database, google.firebase);

  const order = { type: 'order_ready', title: 'Order Ready', body: 'Your Agbada is ready.' };
  // `isTaken` is true although one token was gone. Awaiting it also lets the retry finish before
  // the records are compared.
  expect(await (await pushes.send('ada', order, { isUrgent: true })).isTaken).toBe(true);
  expect(google.requests).toContain('/v1/projects/orvanta/messages:send Bearer pass');
  // Sorted, since the phones are not bound to be reached in a fixed order.
  expect(google.messages.map(({ token }) => token).sort()).toEqual([
    'ada:lost',
    'ada:phone',
    'ada:tablet',
    'ada:tablet',
  ]);
  expect(forgotten).toEqual(['ada:lost']);
  expect(google.messages.find(({ token }) => token === 'ada:phone')).toMatchObject({
    data: { ...order, recipientOvUserId: 'ada' },
    notification: { title: 'Order Ready', body: 'Your Agbada is ready.' },
    android: { priority: 'HIGH', notification: { channel_id: 'chat_messages' } },
  });

  // The phone itself shows a chat's text, unless that is too long, and rings for as long as the call does.
  google.messages.length = 0;
  // Leaves only 'ada:phone', so each push from here on makes one message.
  tokens.splice(1);
  const chat = { type: 'chat_message', title: 'Bob', body: 'New message' };
  // With the other fields, 3000 characters stay below the 4096 bytes that `messageTo` allows, and
  // 4000 don't, so that preview is emptied.
  for (const length of [3000, 4000]) {
    await (await pushes.send('ada', { ...chat, encryptedPreview: 'x'.repeat(length) })).isTaken;
  }
  const expiresAt = new Date(Date.now() + 30_000);
  // A few milliseconds pass before the message is built. The rest, such as 29.99 seconds, is
  // rounded up to 30.
  await (await pushes.send('ada', { type: 'incoming_call' }, { expiresAt })).isTaken;
  expect(google.messages).toMatchObject([
    { data: { encryptedPreview: 'x'.repeat(3000) }, android: { priority: 'NORMAL' } },
    { data: { encryptedPreview: '' } },
    { android: { ttl: '30s' } },
  ]);
  // A call without title and body is no notice, and a chat, which has both, is left to the app.
  expect(google.messages.some((message) => 'notification' in message)).toBe(false);
});
