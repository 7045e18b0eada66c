/*
 * Takes a biography from the selection of claims through drafts to approval, and withdraws it
 * again. Permissions come first: a draft is composed only from claims permitted for its audience.
 * Generating, editing and rewriting each store a new version and return its id, which the next
 * step has to send. Approval then replaces the version in force. Steps that write stories run in
 * decide, under one lock per person, while selection and the lists use the database directly.
 */
import * as paths from '../../../contract/biography/paths';
import { longest } from '../../../contract/biography/presentation';
import {
  type Audience,
  type MirelStoryVersion,
  unsupportedChange,
} from '../../../contract/biography/records';
import { serviceRole, type Transaction } from '../../hosted/database';
import { lockPerson } from '../account/session';
import type { Answer } from '../answer';
import { type Backend, Refusal } from '../area';
import { claimsShownTo } from './claims';
import { attribute, compose, fullTextOf, tellTogether } from './composition';
import { presentationFor } from './published';
import {
  noDraft,
  openDraft,
  permittedClaims,
  sourcesOf,
  storeDraft,
  withdraw,
} from './storyDrafts';

/** Who reads more than others. */
const reach: Record<Audience, number> = { contacts: 0, orvanta_users: 1, public: 2 };

/** From the permitted claims to the approved biography. */
export function answerStories(answer: Answer, { database }: Backend): void {
  /** What one person decides about their biography happens one after another. */
  const decide = <Result>(me: string, work: (transaction: Transaction) => Promise<Result>) =>
    database.as(serviceRole, async (transaction) => {
      // The lock comes before any reading. Two approvals at once could otherwise both read the
      // same former biography and both take effect.
      await transaction.query(lockPerson, [me]);
      return work(transaction);
    });

  answer(paths.eligibleClaims, async (_request, { me }) => ({
    claims: await claimsShownTo(database, me, me),
  }));

  answer(paths.readSelection, async (_request, { me }) => {
    // The claim's id settles the order of permissions granted at the same moment.
    const granted = await database.query<{ id: string }>(
      `select claim_id as id from ov_biography_permissions
       join ov_biography_claims on id = claim_id where user_id = $1 order by granted_at, claim_id`,
      [me],
    );
    return { selectedClaimIds: granted.map(({ id }) => id) };
  });

  answer(paths.changeSelection, async (request, { me }) => {
    // Only the ids sent are touched, so other claims keep their permissions. A claim has one
    // permission at most: consent for public replaces an earlier one for contacts instead of
    // adding to it.
    const { selectedClaimIds: ids, consentForBiography, disclosureAudience } = request;
    if (consentForBiography) {
      // Passes over those that these readers may not see: the owner isn't shown them either.
      await database.query(
        `insert into ov_biography_permissions (claim_id, audience)
         select id, $2 from claims_for_biography($1, $2) where id::text = any ($3)
         on conflict (claim_id) do update set audience = excluded.audience`,
        [me, disclosureAudience, ids],
      );
    } else {
      await database.query(
        `delete from ov_biography_permissions using ov_biography_claims
         where id = claim_id and user_id = $1 and id::text = any ($2)`,
        [me, ids],
      );
    }
  });

  answer(paths.revokePermissions, async (_request, { me }) =>
    decide(me, async (transaction) => {
      // With the permissions gone, the approved text has to go, too, and in the same transaction.
      await transaction.query(
        `delete from ov_biography_permissions using ov_biography_claims
         where id = claim_id and user_id = $1`,
        [me],
      );
      await withdraw(transaction, me);
    }),
  );

  answer(paths.revokeStory, async (_request, { me }) =>
    decide(me, async (transaction) => {
      await withdraw(transaction, me);
    }),
  );

  answer(paths.draftBiography, async (request, { me }) =>
    decide(me, async (transaction) => {
      const { selectedClaimIds, style, disclosureAudience, regenerateFromStoryId } = request;
      const claims = await permittedClaims(transaction, me, disclosureAudience, selectedClaimIds);
      // Claims without a permission have dropped out by now, so even a long selection can end up
      // empty.
      if (!claims.length) {
        const message = 'None of these facts can be shown to the chosen readers. Choose others.';
        throw new Refusal(422, 'no_sources', message);
      }
      // The detailed telling is tried first. compose turns to the brief one by itself if that is
      // too long, and refuses if both are.
      let text = compose(claims, style, false);
      if (regenerateFromStoryId) {
        const { rows } = await transaction.query<{ text: string }>(
          `select full_text as text from biography_versions where id::text = $1 and user_id = $2`,
          [regenerateFromStoryId, me],
        );
        // The version isn't there or belongs to somebody else.
        if (!rows[0]) throw noDraft();
        // The same facts in the same words would be no new version.
        if (rows[0].text === fullTextOf(text)) text = compose(claims, style, true);
      }
      const action = regenerateFromStoryId ? 'regenerated' : 'generated';
      const about = { style, disclosure_audience: disclosureAudience, action };
      const { storyDraftId } = await storeDraft(transaction, me, text, claims, about);
      return {
        storyDraftId,
        draft: {
          short_introduction: { paragraphs: [{ text: text.shortText }] },
          full_biography: { paragraphs: text.paragraphs },
          publication_allowed: false,
        },
      };
    }),
  );

  answer(paths.editStory, async ({ storyDraftId, shortText, fullText }, { me }) =>
    decide(me, async (transaction) => {
      const story = await openDraft(transaction, me, storyDraftId);
      // attribute keeps the sources of paragraphs left alone. If A, B, C becomes A, X, Y, C, then
      // A and C match from both ends, and X and Y get the sources of B.
      const text = {
        shortText: shortText.trim(),
        paragraphs: attribute(story.paragraphs, fullText),
      };
      // Checked after trimming, so spaces alone count as empty.
      if (!text.shortText || !text.paragraphs.length) {
        throw new Refusal(422, 'empty', 'Write both the introduction and the full biography.');
      }
      if (text.shortText.length > longest.short || fullTextOf(text).length > longest.full) {
        const message = `The introduction can have ${longest.short} characters, the full biography ${longest.full}.`;
        throw new Refusal(422, 'too_long', message);
      }
      const claims = await sourcesOf(transaction, me, story);
      // Style and audience carry over from the draft; an edit can't change who the biography is
      // for.
      const about = { ...story, action: 'edited' };
      // The new row has its own id. A further edit with the former id is refused by openDraft.
      const stored = await storeDraft(transaction, me, text, claims, about);
      return { ...stored, publicationAllowed: false };
    }),
  );

  answer(paths.rewriteSection, async ({ storyDraftId, sectionIndex }, { me }) =>
    decide(me, async (transaction) => {
      const story = await openDraft(transaction, me, storyDraftId);
      const claims = await sourcesOf(transaction, me, story);
      // An index outside the list gives undefined. Then own is empty, no text is found and the
      // refusal below applies, before with could throw a RangeError.
      const section = story.paragraphs[sectionIndex];
      const own = claims.filter(({ id }) => section?.source_ids.includes(id));
      const texts = [false, true].map((isBrief) => tellTogether(own, isBrief));
      // Takes the detailed telling unless the section already reads like that, then the brief one.
      // Repeated rewriting thus switches between the two. If the claims have no further detail,
      // both are equal and nothing is left to offer. A section in the owner's words goes back to
      // the detailed telling.
      const text = texts.find((one) => one && one !== section?.text);
      if (!section || !text) {
        const message = 'No safe source-linked rewrite is available for that section';
        throw new Refusal(422, 'no_rewrite', message);
      }
      // Only this paragraph's text changes: its sources and the short introduction stay as they
      // were.
      const paragraphs = story.paragraphs.with(sectionIndex, { ...section, text });
      const rewritten = { shortText: story.short_text, paragraphs };
      const about = { ...story, action: 'section_rewritten' };
      const stored = await storeDraft(transaction, me, rewritten, claims, about);
      return {
        storyDraftId: stored.storyDraftId,
        sourceLinked: true,
        externalAiUsed: false,
        publicationAllowed: false,
        shortText: story.short_text,
        fullText: fullTextOf({ paragraphs }),
      };
    }),
  );

  answer(paths.approveStory, async ({ storyDraftId }, { me }) =>
    decide(me, async (transaction) => {
      const { rows } = await transaction.query(
        `select from biography_versions where id::text = $1 and user_id = $2 and status = 'published'`,
        [storyDraftId, me],
      );
      // The reply to the first approval got lost.
      if (rows.length) return;
      const story = await openDraft(transaction, me, storyDraftId);
      // storeDraft has set this status when the text had names or numbers that its claims lack.
      if (story.validation_status === unsupportedChange) {
        const message =
          'Your facts don’t support this text yet. Update them and generate it again.';
        throw new Refusal(409, 'unsupported', message);
      }
      // Has to be read before withdraw: afterwards no row meets these conditions, and the former
      // choices would be lost.
      const former = await transaction.query<{ audience: Audience; choices: unknown }>(
        `select disclosure_audience as audience, choices from ov_biography_stories
         where user_id = $1 and approved_at is not null and revoked_at is null`,
        [me],
      );
      // Has to come before the approval below, or it would revoke the new version along with the
      // former.
      await withdraw(transaction, me);
      // A corrected version is shown like the one that it replaces, but not to more people.
      const [{ audience, choices } = { audience: story.disclosure_audience, choices: null }] =
        former.rows;
      // From contacts to public is 0 to 2, so the choices are dropped; from public to contacts
      // they stay. On a first approval both audiences are the same and choices are null anyway.
      // Until the owner makes new choices, presentationFor finds nothing to show.
      const isWider = reach[story.disclosure_audience] > reach[audience];
      await transaction.query(
        'update ov_biography_stories set approved_at = now(), choices = $2 where id = $1',
        [story.id, isWider ? null : choices],
      );
    }),
  );

  // The condition becomes part of the SQL text, so callers may pass fixed fragments only. They can
  // use $1 for the person.
  const versions = async (me: string, condition: string): Promise<MirelStoryVersion[]> => {
    const rows = await database.query<{ version: MirelStoryVersion }>(
      `select to_jsonb(version) - 'user_id' as version from biography_versions version
       where user_id = $1 and ${condition} order by created_at desc`,
      [me],
    );
    // Published alone isn't enough: the owner must have made choices and the sources must still
    // hold. Asking as the owner tests that without a particular reader.
    const isShown = (await presentationFor(database, me, me)) !== undefined;
    return rows.map(({ version }) => ({
      ...version,
      is_shown: isShown && version.status === 'published',
    }));
  };

  answer(paths.currentStories, async (_request, { me }) => {
    // The approved version and the open draft, which can exist side by side.
    const isCurrent = `(status = 'published' or id in (select id from open_biography_draft($1)))`;
    return { stories: await versions(me, isCurrent) };
  });

  answer(paths.storyHistory, async (_request, { me }) => ({ history: await versions(me, 'true') }));
}
