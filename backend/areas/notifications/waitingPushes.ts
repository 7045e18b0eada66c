import { describeFailure } from '../../hosted/failures';
import type { Backend } from '../area';

interface WaitingPush {
  id: number;
  person: string;
  data: Record<string, unknown>;
  isUrgent: boolean;
}

const textsIn = (data: Record<string, unknown>) =>
  Object.fromEntries(
    Object.entries(data)
      .filter(([, value]) => value !== null)
      .map(([name, value]) => [name, String(value)]),
  );

async function sendWaiting({ database, pushes }: Backend): Promise<void> {
  const waiting = await database.query<WaitingPush>(
    `update waiting_pushes set due_at = now() + interval '5 minutes' where due_at <= now()
     returning id, user_id as person, data, is_urgent as "isUrgent"`,
  );
  await Promise.all(
    waiting.map(async ({ id, person, data, isUrgent }) => {
      await pushes.send(person, textsIn(data), { isUrgent });
      await database.query('delete from waiting_pushes where id = $1', [id]);
    }),
  );
}

/** Sends what the database tells people, also what got lost or was told while no server ran. */
export function followWaitingPushes(backend: Backend): void {
  const send = () =>
    void sendWaiting(backend).catch((error: unknown) => {
      console.error(`A push is sent later: ${describeFailure(error)}`);
    });
  setInterval(send, 60_000).unref();
  backend.database.listen('waiting_pushes', send).then(send, (error: unknown) => {
    console.error(`Pushes are sent within a minute: ${describeFailure(error)}`);
  });
}
