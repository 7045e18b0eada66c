/*
 * Lets owners read, fill in and submit what new rules ask of their businesses. Saving and
 * submitting carry the revision that the phone last saw, and each success raises it by one. An
 * update that is not owned, no longer answerable or at another revision gets the same 409, which
 * asks for a refresh. Submitting also checks the stored answers for gaps before the status
 * changes.
 */
import { missingFields } from '../../../../contract/kelbo/forms';
import {
  answerableStatuses,
  evidenceSlotOf,
  fieldOfRequirement,
  type KelboPolicyRequirement,
  type KelboPolicyUpdate,
  policyUpdates,
  savePolicyUpdate,
  submitPolicyUpdate,
} from '../../../../contract/kelbo/ownBusinesses';
import type { Database } from '../../../hosted/database';
import type { Answer } from '../../answer';
import { Refusal } from '../../area';

/**
 * Queries that embed this must pass the signed-in person as $1.
 */
const mine = 'business_id in (select id from kelbo_businesses where owner_user_id = $1)';

const notAnswerable = () =>
  new Refusal(
    409,
    'changed_elsewhere',
    'This update has changed since you opened it. Refresh the registration status, and try again.',
  );

/**
 * Looks the update up by id alone, so the caller has to check the owner first. Evidence counts as
 * present if its slot is filled; other requirements are judged by missingFields. The refusal names
 * the first gap in the order of the rule.
 */
async function refuseIncomplete(database: Database, id: string): Promise<void> {
  const [update] = await database.query<{
    answers: Record<string, unknown>;
    requirements: KelboPolicyRequirement[];
    slots: string[];
  }>(
    `select answers, requirements, array(
       select slot from kelbo_registration_evidence where registration_id = draft_id
     ) as slots
     from kelbo_policy_updates join kelbo_policies on version = policy_version where id = $1`,
    [id],
  );
  if (!update) return;
  const { requirements, answers, slots } = update;
  const fields = requirements.filter(({ type }) => type !== 'evidence').map(fieldOfRequirement);
  const missing = missingFields(fields, answers);
  const first = requirements.find(({ key, type, required }) =>
    type === 'evidence' ? required && !slots.includes(evidenceSlotOf(key)) : missing.includes(key),
  );
  if (first) throw new Refusal(422, 'incomplete', `This is still missing: ${first.label}.`);
}

/** What new rules ask of people's businesses. */
export function answerPolicyUpdates(answer: Answer, database: Database): void {
  answer(policyUpdates, async (_request, { me }) =>
    (
      await database.query<{ shown: KelboPolicyUpdate }>(
        `select shown from kelbo_shown_policy_updates where ${mine} order by policy_version desc`,
        [me],
      )
    ).map(({ shown }) => shown),
  );
  // With revision 4 stored, a save that sends 4 succeeds and returns 5. A second device still
  // sending 4 then matches no row and can't overwrite those answers. Only the status "required"
  // moves on to "in_progress"; other answerable ones stay.
  answer(savePolicyUpdate, async ({ id, revision, answers }, { me }) => {
    const [saved] = await database.query<
      Pick<KelboPolicyUpdate, 'status' | 'revision' | 'answers'>
    >(
      `update kelbo_policy_updates
       set answers = $4, revision = revision + 1,
         status = case status when 'required' then 'in_progress' else status end
       where ${mine} and id = $2 and revision = $3 and status = any ($5)
       returning status, revision, answers`,
      [me, id, revision, JSON.stringify(answers), answerableStatuses],
    );
    if (!saved) throw notAnswerable();
    return saved;
  });
  answer(submitPolicyUpdate, async ({ id, revision }, { me }) => {
    const [owned] = await database.query(
      `select from kelbo_policy_updates where ${mine} and id = $2`,
      [me, id],
    );
    if (!owned) throw notAnswerable();
    await refuseIncomplete(database, id);
    // Repeats the conditions on owner, revision and status, as the update may have changed since
    // it was checked above.
    const [submitted] = await database.query<{ revision: number; submitted_at: string }>(
      `update kelbo_policy_updates
       set status = 'submitted', submitted_at = now(), revision = revision + 1
       where ${mine} and id = $2 and revision = $3 and status = any ($4)
       returning revision, submitted_at`,
      [me, id, revision, answerableStatuses],
    );
    if (!submitted) throw notAnswerable();
    return submitted;
  });
}
