import type { Hono } from 'hono';

import type { Backend } from '../area';
import { readRequest } from '../request';
import { describeRenewal, enrollKey, renewSession } from './renewal';
import { readSession } from './session';

/** Tells phones the state of their session, and renews it with the phone's key. */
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
    const { fields } = await readRequest(context);
    return context.json({ ok: true, ...(await enrollKey(database, session, fields)) });
  });

  // No session needed, as it may have expired: the signature says who asks.
  router.post('/auth/iam/renew', async (context) => {
    const { fields } = await readRequest(context);
    return context.json({ ok: true, ...(await renewSession(database, fields)) });
  });
}
