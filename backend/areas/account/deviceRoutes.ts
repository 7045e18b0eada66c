import type { Hono } from 'hono';

import { type Backend, Refusal } from '../area';
import { readRequest } from '../request';
import { deviceOf } from './device';
import { closeSession, requireSession } from './session';

/** The push tokens of phones, kept until the person signs out there. */
export function addDeviceRoutes(router: Hono, { database }: Backend): void {
  router.post('/push/device/fcm-token', requireSession(database), async (context) => {
    const request = await readRequest(context);
    const { deviceId, context: device } = deviceOf(request);
    const token = request.text('token');
    if (!token) throw new Refusal(400, 'no_token', 'The push token is missing.');
    const { userId } = context.get('session');
    // When another person signs in on a phone, its token moves to them.
    await database.query(
      `update ov_devices set push_token = null
       where push_token = $1 and (user_id, device_id) <> ($2, $3)`,
      [token, userId, deviceId],
    );
    await database.query(
      `insert into ov_devices (user_id, device_id, context, push_token) values ($1, $2, $3, $4)
       on conflict (user_id, device_id) do update
       set context = excluded.context, push_token = excluded.push_token, updated_at = now()`,
      [userId, deviceId, device, token],
    );
    return context.json({ ok: true });
  });

  router.post('/auth/logout', requireSession(database), async (context) => {
    await closeSession(database, context.get('session'));
    return context.json({ ok: true });
  });
}
