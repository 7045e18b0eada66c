/*
 * Sends the pushes that wait in the table waiting_pushes: when the database gives notice, once
 * listening has begun, and every minute besides. A push leaves the table only after it was taken,
 * and comes up again until then.
 */
import { describeFailure } from '../../hosted/failures';
import type { Backend } from '../area';

interface WaitingPush {
  id: number;
  person: string;
  data: Record<string, string>;
  isUrgent: boolean;
}

async function sendWaiting({ database, pushes }: Backend): Promise<void> {
  // Moving due_at on while reading claims the rows for five minutes, so an overlapping run passes
  // them over and a failed push gets another try.
  const waiting = await database.query<WaitingPush>(
    `with due as (
       update waiting_pushes set due_at = now() + interval '5 minutes' where due_at <= now() returning *
     )
     select id, user_id as person, is_urgent as "isUrgent", (
       select jsonb_object_agg(key, value) from jsonb_each_text(data) where value is not null
     ) as data
     from due order by id`,
  );
  for (const push of waiting) {
    const { isTaken } = await pushes.send(push.person, push.data, { isUrgent: push.isUrgent });
    // Not awaited, so a slow answer doesn't hold up the other pushes.
    forgetOnceTaken(push.id, isTaken).catch((error: unknown) => {
      console.error(`A push goes out twice: ${describeFailure(error)}`);
    });
  }

  async function forgetOnceTaken(id: number, isTaken: Promise<boolean>): Promise<void> {
    if (await isTaken) await database.query('delete from waiting_pushes where id = $1', [id]);
  }
}

/** Sends what the database tells people, also what got lost or was told while no server ran. */
export function followWaitingPushes(backend: Backend): void {
  const send = () =>
    void sendWaiting(backend).catch((error: unknown) => {
      console.error(`A push is sent later: ${describeFailure(error)}`);
    });
  setInterval(send, 60_000).unref();
  // Listening starts before the first send, so nothing slips in between.
  backend.database.listen('waiting_pushes', send).then(send, (error: unknown) => {
    console.error(`Pushes are sent within a minute: ${describeFailure(error)}`);
  });
}
