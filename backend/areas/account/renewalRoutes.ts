import type { Hono } from 'hono';

import type { Backend } from '../area';
import { describeRenewal, enrollKey, renewSession } from './renewal';
import { readSession } from './session';

/** How a phone asks what its session is worth, and renews it with its own key. */
export function addRenewalRoutes(router: Hono, { database }: Backend): void {
  router.get('/auth/iam/status', async (context) => {
    const session = await readSession(database, context.req.header('authorization'));
    return context.json({
      ok: true,
      sessionId: session.id,
      expiresAt: session.expiresAt,
      ...(await describeRenewal(database, session)),
    });
  });

  router.post('/auth/iam/enroll', async (context) => {
    const session = await readSession(database, context.req.header('authorization'));
    const body: unknown = await context.req.json().catch(() => null);
    return context.json({ ok: true, ...(await enrollKey(database, session, body)) });
  });

  // The phone's key says who asks: the session may have expired.
  router.post('/auth/iam/renew', async (context) => {
    const body: unknown = await context.req.json().catch(() => null);
    return context.json({ ok: true, ...(await renewSession(database, body)) });
  });
}
