import { type KelboOwnedBusiness, myBusinesses } from '../../../../contract/kelbo/ownBusinesses';
import type { Database } from '../../../hosted/database';
import type { Answer } from '../../answer';

/** The businesses that people own, in whatever state they are. */
export function answerOwnBusinesses(answer: Answer, database: Database): void {
  answer(myBusinesses, (_request, { me }) =>
    database.query<KelboOwnedBusiness>(
      `select id, owner_user_id, legal_name, trading_name, category, description, country_code,
         registration_number, verification_level,
         case when decision is not null then
           jsonb_build_object('decision', decision, 'decided_at', decided_at)
         end as review,
         '[]'::jsonb as policy_updates
       from kelbo_businesses where owner_user_id = $1 order by created_at`,
      [me],
    ),
  );
}
