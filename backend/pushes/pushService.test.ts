/*
 * Checks the queue that keeps pushes for a token nobody listens to: two pushes wait there, and the
 * first event of the stream must be the one that is still of use.
 */
import { Hono } from 'hono';

import type { Database } from '../hosted/database';
import { PushService } from './pushService';

test('a phone that was off gets what it missed, but nothing that is over by now', async () => {
  const database = { query: async () => [{ token: 'phone' }] } as unknown as Database;
  const pushes = new PushService(database);
  // Already over when sent, it still joins the queue, because expiry is only looked at when the
  // stream opens.
  await pushes.send('ada', { type: 'incoming_call' }, { expiresAt: new Date(Date.now() - 1) });
  await pushes.send('ada', { type: 'call_missed' });
  const server = new Hono().get('/', (context) => pushes.stream(context, 'phone'));
  const reader = (await server.request('/')).body?.getReader();
  const first = new TextDecoder().decode((await reader?.read())?.value);
  await reader?.cancel();
  expect(first).toContain('call_missed');
});
