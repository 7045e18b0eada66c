import { describeFailure } from '../../hosted/failures';
import type { Backend } from '../area';

interface DecisionNotice {
  person: string;
  title: string;
  body: string;
  type: string;
}

/** Tells people what the staff have decided about their money, and who has closed their business. */
async function sendNotices({ database, pushes }: Backend): Promise<void> {
  const notices = await database.query<DecisionNotice>(
    `with taken as (delete from decision_notices returning *)
     select user_id as person, title, body, type from taken order by id`,
  );
  for (const { person, title, body, type } of notices) {
    await pushes.send(person, { type, recipientUid: person, title, body });
  }
}

/** Also sends what was decided while no server ran. */
export function followDecisions(backend: Backend): void {
  const send = () =>
    void sendNotices(backend).catch((error: unknown) => {
      console.error(`A decision could not be told: ${describeFailure(error)}`);
    });
  backend.database.listen('decision_notices', send).then(send, (error: unknown) => {
    console.error(`Decisions are told at the next start: ${describeFailure(error)}`);
  });
}
