/*
 * Serves a biography to its readers and stores which sections its owner wants shown. The profile,
 * contact and request routes all get the biography from presentationFor, which decides whether
 * this reader may have it. The contact routes check the relationship first and then share
 * contactBiography. Choices belong to the one approved, unrevoked story, and saving them needs its
 * id.
 */
import * as paths from '../../../contract/biography/paths';
import { buildMirelPresentation } from '../../../contract/biography/presentation';
import type {
  MirelClaim,
  MirelContactBiography,
  MirelPresentationChoices,
} from '../../../contract/biography/records';
import { isUuid } from '../../../contract/fields';
import type { Answer } from '../answer';
import { type Backend, Refusal } from '../area';
import { textOf } from '../fields';
import { claimsShownTo } from './claims';
import { presentationFor, withoutDetails } from './published';

/** What others see of a biography, and what its owner decides about that. */
export function answerReaders(answer: Answer, { database }: Backend): void {
  answer(paths.readProfile, async ({ id }, { me }) => {
    // Stops a malformed id before it reaches the query.
    if (!isUuid(id)) throw new Refusal(404, 'no_person', 'This person could not be found.');
    const [person] = await database.query<{ name: string; hasBegun: boolean; isOpen: boolean }>(
      `select display_name as name,
         exists (select from ov_biography_journeys where user_id = person.id)
           or exists (select from ov_biography_claims where user_id = person.id) as "hasBegun",
         are_claims_open_to($2, id) as "isOpen"
       from ov_users person where id = $1`,
      [id, me],
    );
    // An unknown person and one who hasn't begun get the same reply, without a profile.
    if (!person?.hasBegun) return { owner: id === me, claims: [], timeline: [] };
    // Closed claims leave the timeline empty as well, since it's made from them. The biography
    // below doesn't depend on this: presentationFor applies its own conditions.
    const claims = person.isOpen ? await claimsShownTo(database, me, id) : [];
    return {
      profile: { display_name: person.name, owner_name: person.name, professional_headline: '' },
      claims: id === me ? claims : claims.map(withoutDetails),
      owner: id === me,
      biographyPresentation: await presentationFor(database, me, id),
      timeline: timelineOf(claims),
    };
  });

  // Callers must have checked that the two people may read each other's biography in this
  // situation.
  async function contactBiography(me: string, owner: string): Promise<MirelContactBiography> {
    const input = await presentationFor(database, me, owner);
    // Having nothing to show is an ordinary reply here, not a refusal, so the client can tell it
    // from a missing relationship.
    if (!input?.story) return { mode: 'not_available', message: '' };
    return {
      mode: 'biography',
      message: '',
      biography: {
        shortIntroduction: input.story.short_introduction,
        fullBiography: input.story.full_biography,
        credentialIndicators: buildMirelPresentation(input).credentials.map((claim) => ({
          id: claim.id,
          statement: claim.statement,
          verificationStatus: claim.verification_status,
          attestationStatus: claim.attestation_status,
        })),
      },
    };
  }

  answer(paths.acceptedContactBiography, async ({ id }, { me }) => {
    // A malformed id skips the query and leaves found undefined, which ends in the same refusal as
    // somebody who isn't a contact. For a real id, a null from relationship_refusal means that
    // nothing stands in the way.
    const [found] = isUuid(id)
      ? await database.query<{ isContact: boolean }>(
          'select relationship_refusal($1, $2) is null as "isContact"',
          [me, id],
        )
      : [];
    if (!found?.isContact) throw notForYou();
    return contactBiography(me, id);
  });

  answer(paths.requesterBiography, async ({ id }, { me }) => {
    // The owner of the biography comes from the request's row, not from the client, and only the
    // person to whom the request went finds that row. The sender can't use it to read the
    // recipient.
    const [request] = await database.query<{ sender: string }>(
      'select from_uid as sender from ov_contact_requests where id = $1 and to_uid = $2',
      [id, me],
    );
    if (!request) throw notForYou();
    return contactBiography(me, request.sender);
  });

  answer(paths.readChoices, async (_request, { me }) => {
    const [story] = await database.query<{ id: string; choices: MirelPresentationChoices | null }>(
      `select id, choices from ov_biography_stories
       where user_id = $1 and approved_at is not null and revoked_at is null`,
      [me],
    );
    // Without an approved biography the id is empty and choices are undefined. Choices are null if
    // there is one for which nothing has been chosen yet.
    return { storyDraftId: story?.id ?? '', choices: story?.choices };
  });

  answer(paths.saveChoices, async ({ storyDraftId, choices }, { me }) => {
    // The other sections are optional, but a selection without the introduction isn't stored.
    if (!choices.visibleSections.includes('introduction')) {
      const message = 'Select Professional introduction before enabling presentation.';
      throw new Refusal(422, 'no_introduction', message);
    }
    // The id has to be that of the story still in force. If it was replaced while the owner was
    // choosing, no row matches and the choices don't end up on a version they weren't made for.
    const saved = await database.query(
      `update ov_biography_stories set choices = $3
       where id::text = $2 and user_id = $1 and approved_at is not null and revoked_at is null
       returning id`,
      [me, storyDraftId, choices],
    );
    if (!saved.length) {
      const message = 'You have withdrawn or replaced this biography. Open it again.';
      throw new Refusal(409, 'not_published', message);
    }
  });
}

/**
 * One wording for each case, so the reply doesn't tell a missing request from a missing
 * relationship.
 */
const notForYou = () =>
  new Refusal(403, 'not_allowed', 'This professional biography is not available to you.');

/**
 * Dates from the questionnaire have a made-up day and month around a real year, so only the year
 * is shown: "2019-01-01" becomes "2019".
 */
const yearOf = (date: string): string => date.slice(0, 4);

/** Where somebody worked and learned, newest first. */
const timelineOf = (claims: readonly MirelClaim[]) =>
  claims
    .filter(({ start_date }) => start_date)
    .sort(
      (one, other) =>
        Number(one.start_date < other.start_date) - Number(one.start_date > other.start_date),
    )
    .map(({ id, statement, start_date, end_date, structured_data: details }) => ({
      id,
      start_date: yearOf(start_date),
      end_date: yearOf(end_date),
      title: textOf(details.role) || textOf(details.qualification) || statement,
      organization: textOf(details.organisation) || textOf(details.institution),
    }));
