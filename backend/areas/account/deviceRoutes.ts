import { endServerSession, registerPushToken } from '../../../contract/account';
import type { Answer } from '../answer';
import type { Backend } from '../area';
import { closeSession } from './session';

/** The push tokens of phones, kept until the person signs out there. */
export function answerDevices(answer: Answer, { database }: Backend): void {
  answer(registerPushToken, async ({ deviceId, token, ...device }, { me }) => {
    // When another person signs in on a phone, its token moves to them.
    await database.query(
      `update ov_devices set push_token = null
       where push_token = $1 and (user_id, device_id) <> ($2, $3)`,
      [token, me, deviceId],
    );
    await database.query(
      `insert into ov_devices (user_id, device_id, context, push_token) values ($1, $2, $3, $4)
       on conflict (user_id, device_id) do update
       set context = excluded.context, push_token = excluded.push_token, updated_at = now()`,
      [me, deviceId, device, token],
    );
  });

  answer(endServerSession, async (_request, { session }) => closeSession(database, session));
}
