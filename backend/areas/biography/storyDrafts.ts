/*
 * Reads and writes the versions of a biography inside a transaction that the caller provides.
 * permittedClaims finds the facts that may be used, storeDraft adds a version with its sources and
 * the result of the check, and openDraft gives the newest one back for changes or approval.
 * Changing a draft means storing another row; withdraw only marks the approved one as revoked.
 */
import {
  type Audience,
  type MirelClaim,
  type StoryParagraph,
  unsupportedChange,
  type WritingStyle,
} from '../../../contract/biography/records';
import type { Transaction } from '../../hosted/database';
import { Refusal } from '../area';
import { fullTextOf, hasUnsupportedFacts, type StoryText } from './composition';

interface Story {
  id: string;
  style: WritingStyle;
  disclosure_audience: Audience;
  short_text: string;
  paragraphs: StoryParagraph[];
  source_claim_ids: string[];
  validation_status: string;
}

/** The claims that may be used for these readers. */
export async function permittedClaims(
  transaction: Transaction,
  me: string,
  audience: Audience,
  ids: readonly string[],
): Promise<MirelClaim[]> {
  // A claim has to be usable for these readers, permitted for exactly this audience and among the
  // given ids. One permitted for contacts is missing from a public biography. Ids that fail a
  // condition are left out without an error, so the result can be shorter than the list, or empty.
  const { rows } = await transaction.query<{ claim: MirelClaim }>(
    `select to_jsonb(claim) as claim from biography_claims claim
     join claims_for_biography($1, $2) usable using (id)
     join ov_biography_permissions on claim_id = id and audience = $2
     where id::text = any ($3) order by claim.created_at`,
    [me, audience, ids],
  );
  return rows.map(({ claim }) => claim);
}

const ownName = async (transaction: Transaction, me: string): Promise<string> => {
  const sql = 'select display_name as name from ov_users where id = $1';
  return (await transaction.query<{ name: string }>(sql, [me])).rows[0]?.name ?? '';
};

/** Each version is a row of its own. */
export async function storeDraft(
  transaction: Transaction,
  me: string,
  { shortText, paragraphs }: StoryText,
  claims: readonly MirelClaim[],
  about: Pick<Story, 'style' | 'disclosure_audience'> & { action: string },
): Promise<{ storyDraftId: string; requiresSourceUpdate: boolean }> {
  // The line break between the two texts makes the first word of the second one begin a sentence.
  // Otherwise its capital could be taken for a name without a source.
  const text = `${shortText}\n\n${fullTextOf({ paragraphs })}`;
  // Unsupported facts don't prevent storing: the draft is kept with a status that approval
  // refuses.
  const requiresSourceUpdate = hasUnsupportedFacts(text, claims, await ownName(transaction, me));
  const { rows } = await transaction.query<{ id: string }>(
    `insert into ov_biography_stories (user_id, style, disclosure_audience, short_text, paragraphs,
       source_claim_ids, revision_action, validation_status)
     values ($1, $2, $3, $4, $5, $6, $7, $8) returning id`,
    [
      me,
      about.style,
      about.disclosure_audience,
      shortText,
      JSON.stringify(paragraphs),
      claims.map(({ id }) => id),
      about.action,
      requiresSourceUpdate ? unsupportedChange : 'valid',
    ],
  );
  if (!rows[0]) throw new Error('The draft could not be stored.');
  return { storyDraftId: rows[0].id, requiresSourceUpdate };
}

/**
 * Looks the claims up again, since a permission may have gone after the draft was stored.
 */
export const sourcesOf = (
  transaction: Transaction,
  me: string,
  { disclosure_audience, source_claim_ids }: Story,
) => permittedClaims(transaction, me, disclosure_audience, source_claim_ids);

/** Only the newest version can be changed or approved. */
export async function openDraft(transaction: Transaction, me: string, id: string): Promise<Story> {
  const { rows } = await transaction.query<Story>('select * from open_biography_draft($1)', [me]);
  // Also refuses if there is no open draft at all, as the missing id differs from the given one.
  if (rows[0]?.id !== id) throw noDraft();
  return rows[0];
}

/** The approved biography, from all readers. */
export const withdraw = (transaction: Transaction, me: string) =>
  transaction.query(
    `update ov_biography_stories set revoked_at = now()
     where user_id = $1 and approved_at is not null and revoked_at is null`,
    [me],
  );

export const noDraft = () =>
  new Refusal(
    409,
    'outdated',
    'This draft is no longer the newest one, or some of its facts may not be used. Generate a new one.',
  );
