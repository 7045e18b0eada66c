import {
  sendTailoringPush,
  type TailoringPush,
  tailoringPushes,
} from '../../../../contract/tailoringPushes';
import type { Answer } from '../../answer';
import { type Backend, Refusal } from '../../area';

/**
 * Phones ask for a push after each step. The database has told the other side by then, with the record
 * itself: see `telling.sql`.
 */
export function answerPushes(answer: Answer, { database }: Backend): void {
  for (const name of Object.keys(tailoringPushes)) {
    answer(sendTailoringPush(name as TailoringPush), async ({ token }, { me }) => {
      const [ticket] = await database.query<{ phones: number }>(
        `delete from push_tickets where ticket = $1 and sender_uid = $2 and expires_at > now()
         returning (
           select count(*) from ov_devices
           where user_id = as_uuid(recipient_uid) and push_token is not null and revoked_at is null
         ) as phones`,
        [token, me],
      );
      if (!ticket) throw new Refusal(403, 'no_ticket', 'This push can’t be sent any more.');
      return { sent: ticket.phones };
    });
  }
}
