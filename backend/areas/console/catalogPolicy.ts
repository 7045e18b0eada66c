/*
 * Reads and changes the stored limits for catalogue media, both behind the same role check.
 * Reading gives the limits together with their version; a change that sends this version back is
 * refused if the stored one differs by then.
 */
import { catalogPolicy, changeCatalogPolicy } from '../../../contract/catalogPolicy';
import type { Answer } from '../answer';
import type { Backend } from '../area';
import { readCatalogPolicy } from '../brovik/showcase/catalogMedia';
import { Refusal } from '../refusal';
import { requireRole } from './requireRole';

/** The media API's rules for catalogues, which only chiefs see and change. */
export function answerCatalogPolicy(answer: Answer, { database }: Backend): void {
  answer(catalogPolicy, async (_request, { me }) => {
    await requireRole(database, me, 'super_admin');
    const { tier, policyVersion } = await readCatalogPolicy(database);
    return { policy: tier, policyVersion };
  });

  // Without a policyVersion this is null, and the `coalesce` below compares the stored version
  // with itself, so the change goes through at whatever version.
  answer(changeCatalogPolicy, async ({ policyVersion = null, ...policy }, { me }) => {
    await requireRole(database, me, 'super_admin');
    // If version 5 is stored, a change sent with 4 finds no row, unless exactly these limits are
    // stored already. That lets a repeated request succeed.
    const [stored] = await database.query<{ policyVersion: number }>(
      `update brovik_policies set catalog_media_policy = $1
       where id = 'default' and (
         coalesce($2, policy_version) = policy_version
         -- The answer was lost.
         or catalog_media_policy = $1
       )
       returning policy_version as "policyVersion"`,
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
