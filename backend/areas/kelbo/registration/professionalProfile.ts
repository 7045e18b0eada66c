/*
 * Reads and records how a person is registered for Clients & Relations. There are two tracks, each
 * with its own columns in one profile row, so taking one doesn't undo the other. Registering needs
 * a complete Mirel biography, and then answers with the freshly read state.
 */
import {
  areProfessions,
  clientRegistration,
  type KelboCrRegistration,
  registerAsClient,
} from '../../../../contract/kelbo/professionalProfile';
import type { Database } from '../../../hosted/database';
import type { Answer } from '../../answer';
import { Refusal } from '../../area';
import { mirelStatus } from '../../biography/status';

/**
 * The defaults come first so that a person without a profile row still gets a full answer:
 * spreading undefined adds nothing.
 */
async function registrationOf(database: Database, me: string): Promise<KelboCrRegistration> {
  const [profile] = await database.query<Omit<KelboCrRegistration, 'mirelStatus'>>(
    `select individual_registered_at as "individualRegisteredAt",
       professional_declared_at as "professionalDeclaredAt", professions
     from kelbo_professional_profiles where user_id = $1`,
    [me],
  );
  return {
    individualRegisteredAt: '',
    professionalDeclaredAt: '',
    professions: [],
    ...profile,
    mirelStatus: await mirelStatus(database, me),
  };
}

/** How people are registered for Clients & Relations: as clients, and with their professions. */
export function answerProfessionalProfile(answer: Answer, database: Database): void {
  answer(clientRegistration, (_request, { me }) => registrationOf(database, me));
  answer(registerAsClient, async ({ track, professions }, { me }) => {
    if ((await mirelStatus(database, me)) !== 'complete') {
      throw new Refusal(409, 'no_biography', 'This needs a current, approved Mirel biography.');
    }
    // Trimmed before the check, so the names that are judged are the ones that get stored.
    const names = professions.map((name) => name.trim());
    if (track === 'professional' && !areProfessions(names)) {
      throw new Refusal(422, 'not_accepted', 'Enter 1 to 20 distinct professions.');
    }
    // Registering as an individual again keeps the first date. Declaring professions again renews
    // the date and replaces the whole list, so names left out of the new list are gone.
    await (track === 'individual'
      ? database.query(
          `insert into kelbo_professional_profiles (user_id, individual_registered_at)
           values ($1, now())
           on conflict (user_id) do update set individual_registered_at =
             coalesce(kelbo_professional_profiles.individual_registered_at, now())`,
          [me],
        )
      : database.query(
          `insert into kelbo_professional_profiles (user_id, professional_declared_at, professions)
           values ($1, now(), $2)
           on conflict (user_id) do update
           set professional_declared_at = now(), professions = excluded.professions`,
          [me, names],
        ));
    return registrationOf(database, me);
  });
}
