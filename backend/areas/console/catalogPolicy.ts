import type { ReplyOf } from '../../../contract/api';
import { catalogPolicy, changeCatalogPolicy } from '../../../contract/catalogPolicy';
import type { Answer } from '../answer';
import type { Backend } from '../area';
import { Refusal } from '../refusal';
import { requireRole } from './requireRole';

type Stored = ReplyOf<typeof catalogPolicy>;

/** The media API's rules for catalogues, which only chiefs see and change. */
export function answerCatalogPolicy(answer: Answer, { database }: Backend): void {
  answer(catalogPolicy, async (_request, { me }) => {
    await requireRole(database, me, 'super_admin');
    const [stored] = await database.query<Stored>(
      'select policy, version as "policyVersion" from catalog_media_policy',
    );
    return stored ?? { policyVersion: 0 };
  });

  answer(changeCatalogPolicy, async ({ enabled, policyVersion = null, ...policy }, { me }) => {
    await requireRole(database, me, 'super_admin');
    const [stored] = await database.query<Stored>(
      `insert into catalog_media_policy (policy) values ($1)
       on conflict (id) do update
       set policy = excluded.policy, version = catalog_media_policy.version + 1
       where coalesce($2, catalog_media_policy.version) = catalog_media_policy.version
         -- The answer was lost.
         or catalog_media_policy.policy = excluded.policy
       returning version as "policyVersion"`,
      [policy, policyVersion],
    );
    if (!stored) {
      throw new Refusal(
        409,
        'policy_changed',
        'Somebody else has changed the policy meanwhile. Look at it and save again.',
      );
    }
    return stored;
  });
}
