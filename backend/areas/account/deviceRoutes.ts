import { endServerSession, registerPushToken } from '../../../contract/account';
import type { Answer } from '../answer';
import type { Backend } from '../area';
import { closeSession } from './session';

/** The push tokens of phones, kept until the person signs out there. */
export function answerDevices(answer: Answer, { database }: Backend): void {
  // Only for the phone that the session belongs to. Of which class it is, was settled when it signed in:
  // the next phone ends the sessions of its own class.
  answer(registerPushToken, async ({ deviceId: _, deviceClass, token, ...device }, { session }) => {
    const mine = `(user_id, device_id) = (select user_id, device_id from ov_sessions where id = $2)`;
    // When another person signs in on a phone, its token moves to them.
    await database.query(
      `update ov_devices set push_token = null where push_token = $1 and not ${mine}`,
      [token, session.id],
    );
    await database.query(
      `update ov_devices set context = context || $3, push_token = $1, updated_at = now() where ${mine}`,
      [token, session.id, device],
    );
  });

  answer(endServerSession, async (_request, { session }) => closeSession(database, session));
}
