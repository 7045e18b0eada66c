/*
 * Stores the progress of the questionnaire and the claims made from its answers. Saving progress
 * or a claim first passes requireVerified, while reading and privacy changes don't. Claims go back
 * to the client as claimsShownTo gives them, and journeys as describeJourney renames them. Saved
 * progress is guarded by its list of revisions, so that an outdated device can't overwrite newer
 * work.
 */
import * as paths from '../../../contract/biography/paths';
import type { MirelClaim, MirelJourney } from '../../../contract/biography/records';
import type { Answer } from '../answer';
import { type Backend, Refusal } from '../area';
import { textOf } from '../fields';
import { claimsShownTo } from './claims';

/** The years of "2019–2023" or "since 2018". The second one is missing for what goes on. */
function yearsOf(period: unknown): [string | null, string | null] {
  const years = textOf(period).match(/\b(19|20)\d\d\b/g) ?? [];
  // Years of four digits sort correctly as text. "2019–2023" gives 2019-01-01 and 2023-12-31;
  // "since 2018" leaves later empty, so the end is null. Without a year both are null.
  const [first, ...later] = years.sort();
  const last = later.at(-1);
  return [first ? `${first}-01-01` : null, last ? `${last}-12-31` : null];
}

/** The questionnaire: how far somebody is, and the claims that the answers make. */
export function answerQuestionnaire(answer: Answer, { database }: Backend): void {
  async function requireVerified(me: string): Promise<void> {
    // No row counts as not verified, too.
    const [person] = await database.query<{ isVerified: boolean }>(
      'select is_verified($1) as "isVerified"',
      [me],
    );
    if (person?.isVerified) return;
    const message = 'Human Verification is needed to save professional information online.';
    throw new Refusal(403, 'not_verified', message);
  }

  async function savedJourneyOf(me: string) {
    const [saved] = await database.query<{ checkpoint: MirelJourney }>(
      'select checkpoint from ov_biography_journeys where user_id = $1',
      [me],
    );
    return saved && describeJourney(saved.checkpoint);
  }

  answer(paths.readJourney, async (_request, { me }) => ({
    claims: await claimsShownTo(database, me, me),
    journey: await savedJourneyOf(me),
  }));

  answer(paths.saveJourney, async (checkpoint, { me }) => {
    await requireVerified(me);
    // Overwrites only if the incoming revisions contain the last one stored. With a, b stored, a
    // save with a, b, c goes through, but one with a, c changes nothing and returns no row. If
    // either side has no revisions, the comparison is null and coalesce lets the save through.
    const stored = await database.query(
      `insert into ov_biography_journeys as saved (user_id, checkpoint) values ($1, $2)
       on conflict (user_id) do update set checkpoint = excluded.checkpoint, saved_at = now()
       where coalesce(
         excluded.checkpoint -> 'revisions' ? (saved.checkpoint -> 'revisions' ->> -1), true
       )
       returning user_id`,
      [me, checkpoint],
    );
    // No row means that the save was passed over: the client gets the stored journey to go on
    // from.
    return { newer: stored.length ? undefined : await savedJourneyOf(me) };
  });

  answer(paths.createClaim, async (request, { me }) => {
    await requireVerified(me);
    // The content key is a hash of category, type, statement and answers. Sending the same claim
    // again meets the conflict, whose update changes nothing but makes the statement return the
    // existing id; doing nothing there would return no row. For the same reason, former spares a
    // claim with an equal key.
    const { category, claimType, statement, structuredData, id, replaces = [] } = request;
    // A corrected claim is seen by no more people than the former one. Nobody has confirmed it yet.
    // People have one profession and one specialisation: another answer corrects these in any case.
    const [row] = await database.query<{ id: string }>(
      `with made as (
         select md5(jsonb_build_array($2::text, $3::text, $4::text, $5::jsonb)::text) as key
       ),
       former as (
         delete from ov_biography_claims using made
         where user_id = $1 and category = $2 and content_key <> key
           and (id = any ($8::uuid[]) or category in ('profession', 'specialisation'))
         returning visibility, sensitive
       )
       insert into ov_biography_claims
         (id, user_id, category, claim_type, statement, structured_data, start_date, end_date,
          content_key, visibility, sensitive)
       select coalesce($9, gen_random_uuid()), $1, $2, $3, $4, $5, $6::date, $7::date, key,
         coalesce((select visibility from former limit 1), 'orvanta_users'),
         coalesce((select sensitive from former limit 1), false)
       from made
       on conflict (user_id, content_key) do update set content_key = excluded.content_key
       returning id`,
      [
        me,
        category,
        claimType,
        statement,
        structuredData,
        ...yearsOf(structuredData.period),
        replaces,
        id,
      ],
    );
    // The stored id can differ from the requested one if the same claim existed already, so the
    // lookup goes by the returned row.
    const claim = (await claimsShownTo(database, me, me)).find(({ id }) => id === row?.id);
    if (!claim) throw new Error('The claim could not be stored.');
    return { claim };
  });

  // Comparing the id as text lets a malformed one match nothing instead of failing as a uuid.
  // Somebody else's claim gets the same 404.
  answer(paths.changePrivacy, async ({ id, visibility, sensitive }, { me }) => {
    const changed = await database.query<Pick<MirelClaim, 'id'>>(
      `update ov_biography_claims set visibility = $3, sensitive = $4
       where id::text = $2 and user_id = $1 returning id`,
      [me, id, visibility, sensitive],
    );
    if (!changed.length) throw noClaim();
  });
}

export const noClaim = () =>
  new Refusal(404, 'no_claim', 'This part of your story could not be found.');

/**
 * Only the last revision goes out, or an empty list if there is none. That is the one saveJourney
 * looks for, so a client that keeps it in its next save passes the check.
 */
const describeJourney = (journey: MirelJourney) => ({
  current_node_key: journey.currentNodeKey,
  current_chapter: journey.currentChapter,
  current_thread: journey.currentThread,
  current_prompt: journey.currentPrompt ?? '',
  answer_pending: journey.answerPending,
  branch_history: [...journey.branchHistory],
  established_facts: journey.establishedFacts,
  biography_state: journey.biographyState,
  resume_pointer: journey.resumePointer ?? '',
  revisions: journey.revisions?.slice(-1) ?? [],
});
