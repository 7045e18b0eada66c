import { headlineOf, longest, withoutHidden } from '../../../contract/biography/presentation';
import type {
  Audience,
  MirelClaim,
  MirelPresentationChoices,
  MirelPresentationInput,
  StoryParagraph,
} from '../../../contract/biography/records';
import type { Database } from '../../hosted/database';
import { claimsShownTo } from './claims';
import { fullTextOf, withoutClaims } from './composition';

interface Published {
  approvedAt: string;
  audience: Audience;
  style: string;
  shortText: string;
  paragraphs: StoryParagraph[];
  sourceIds: string[];
  choices: MirelPresentationChoices;
  /** The title and name that the owner has chosen in the questionnaire. */
  caption: string | null;
  name: string;
  portrait: string | null;
}

/**
 * A biography as a reader sees it. Nothing unless its owner has approved it for them and chosen what
 * they may see, and the facts behind it are as they were.
 */
export async function presentationFor(
  database: Database,
  reader: string,
  owner: string,
): Promise<MirelPresentationInput | undefined> {
  const [story] = await database.query<Published>(
    `select to_json(approved_at) #>> '{}' as "approvedAt", disclosure_audience as audience, style,
       short_text as "shortText", paragraphs, source_claim_ids as "sourceIds", choices,
       checkpoint #>> '{establishedFacts,professionalCaption}' as caption,
       display_name as name, photo_url as portrait
     from ov_biography_stories story
     join ov_users person on person.id = user_id
     left join ov_biography_journeys journey on journey.user_id = person.id
     where story.user_id = $2 and approved_at is not null and revoked_at is null
       and choices is not null and has_its_sources(story)
       and is_biography_reader($1, $2, disclosure_audience)`,
    [reader, owner],
  );
  if (!story) return undefined;
  const { caption, name, audience } = story;
  const isSource = ({ id }: MirelClaim) => story.sourceIds.includes(id);
  const all = (await claimsShownTo(database, owner, owner)).filter(isSource);
  // The owner sees what all of these readers do.
  const shown =
    reader === owner
      ? all.filter(({ visibility }) => ['public', audience].includes(visibility))
      : (await claimsShownTo(database, reader, owner)).filter(isSource);
  const text = withoutClaims(story, all, shown, name);
  if (!text) return undefined;
  return withoutHidden({
    story: {
      short_introduction: text.shortText,
      full_biography: fullTextOf(text),
      style: story.style,
      approved_at: story.approvedAt,
      source_claim_ids: shown.map(({ id }) => id),
      paragraphs: text.paragraphs,
    },
    displayName: caption && caption.length <= longest.name ? caption : name,
    professionalTitle: headlineOf(shown),
    portraitUrl: story.portrait ?? '',
    sources: shown.map(withoutDetails),
    choices: story.choices,
  });
}

/** Readers get the sentence, and what makes the headline: not the answers behind them. */
export const withoutDetails = (claim: MirelClaim): MirelClaim => {
  const { profession, specialisation } = claim.structured_data;
  return { ...claim, structured_data: { profession, specialisation } };
};
