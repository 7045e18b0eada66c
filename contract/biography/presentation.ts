/*
 * Turns a stored biography into what readers see, in two ways that share their rules.
 * buildMirelPresentation makes the finished view, while withoutHidden cuts the input down in the
 * same shape, so that the view can be built again from the result. Both send the full text through
 * placeParagraphs, which gives a paragraph its section by way of the claims behind it, and both
 * take the lists of claims from credentialsAndTimeline. Those two helpers begin with
 * eligibleSources, so a change to that filter reaches paragraphs, credentials and timeline alike.
 * The last part works on claims alone: it words how far one has been checked and joins several
 * into a headline.
 */
import {
  type MirelClaim,
  type MirelPresentationChoices,
  type MirelPresentationInput,
  type PresentationSection,
} from './records';

/**
 * What readers see of a biography. The server leaves out the rest, and the app draws by the same
 * rules.
 */

export const sectionHeadings: Record<PresentationSection, string> = {
  introduction: 'Professional introduction',
  career: 'Career journey',
  expertise: 'Expertise & specialisation',
  milestones: 'Professional milestones',
  credentials: 'Qualifications & credentials',
  direction: 'Current professional direction',
  timeline: 'Career timeline',
};

/**
 * A category that isn't listed here has no section, so a paragraph resting only on such claims is
 * treated as general. No category leads to "timeline", which is filled by isTimed instead.
 */
const sectionOfCategory: Partial<Record<string, PresentationSection>> = {
  profession: 'introduction',
  professional_identity: 'introduction',
  employment: 'career',
  business_affiliation: 'career',
  business: 'career',
  specialisation: 'expertise',
  skill: 'expertise',
  project_portfolio: 'milestones',
  achievement: 'milestones',
  education: 'credentials',
  certification_licence: 'credentials',
  professional_membership: 'credentials',
  professional_activity: 'direction',
};

/**
 * The check for an own key matters because categories are free text: "constructor" would otherwise
 * find something inherited from Object.prototype instead of undefined.
 */
export const sectionOf = ({ category }: Pick<MirelClaim, 'category'>) =>
  Object.hasOwn(sectionOfCategory, category) ? sectionOfCategory[category] : undefined;

/** Where paragraphs stand that rest on no claim, or on claims of several sections. */
const generalSections = ['career', 'expertise', 'milestones', 'direction'] as const;
const generalHeading = 'Professional story';

/** A text with more characters is left out as a whole. */
export const longest = { short: 6000, full: 18_000, name: 120, title: 180 };

/**
 * Stands in where no choices are stored, so that nothing is shown without approval: no name, no
 * portrait and no sections.
 */
export const noChoices: MirelPresentationChoices = {
  nameApproved: false,
  titleApproved: false,
  portraitApproved: false,
  visibleSections: [],
  timelineEnabled: false,
};

interface StorySection {
  id: PresentationSection;
  heading: string;
  paragraphs: string[];
}

export interface MirelPresentation {
  status: 'published' | 'not_published';
  name: string | null;
  title: string | null;
  portrait: string | null;
  shortText: string;
  sections: StorySection[];
  credentials: MirelClaim[];
  timeline: MirelClaim[];
  style?: string;
}

/**
 * The limit counts the text as it came, before trimming: 120 letters pass as a name, but the same
 * letters with a space behind them make 121 and give "". Callers treat "" like a missing text, so
 * nothing is ever cut off in the middle.
 */
const bounded = (text: string | null | undefined, most: number): string =>
  text && text.length <= most ? text.trim() : '';

/** Texts are divided by blank lines. */
export const paragraphsOf = (text: string): string[] =>
  text
    .split(/\n\s*\n/)
    .map((paragraph) => paragraph.trim())
    .filter(Boolean);

const isPresent = (text: string | null | undefined) => Boolean(text?.trim());

/**
 * One of the two dates is enough. Other categories stay out of the timeline even if they have
 * dates.
 */
const isTimed = ({ category, start_date, end_date }: MirelClaim) =>
  (category === 'employment' || category === 'education') &&
  (isPresent(start_date) || isPresent(end_date));

/** The claims behind the story that may be shown at all. */
function eligibleSources({ story, sources }: MirelPresentationInput): MirelClaim[] {
  // Without a story the set is empty, and so no claim is eligible.
  const ids = new Set(story?.source_claim_ids);
  return sources.filter(
    ({ id, statement, sensitive, visibility, withdrawn_at }) =>
      ids.has(id) &&
      isPresent(statement) &&
      sensitive !== true &&
      visibility !== 'private' &&
      !withdrawn_at,
  );
}

interface PlacedParagraph {
  text: string;
  section: PresentationSection;
  heading: string;
  /** Empty where the paragraph belongs to no section of its own. */
  sourceIds: string[];
}

/** Puts each paragraph of the full story into its section. Hidden ones are left out. */
function placeParagraphs(input: MirelPresentationInput): PlacedParagraph[] {
  const { story, choices } = input;
  const texts = paragraphsOf(bounded(story?.full_biography, longest.full));
  const attributed = story?.paragraphs ?? [];
  // The sources belong to this very text. If any paragraph differs, they count for none.
  const isAttributed =
    attributed.length === texts.length &&
    attributed.every(({ text }, index) => text.trim() === texts[index]);
  // Only eligible claims are in this map, so an id of a private or withdrawn claim finds nothing
  // below and has no say in the section.
  const sources = new Map(eligibleSources(input).map((claim) => [claim.id, claim]));
  const visible = choices?.visibleSections ?? [];
  // The order of generalSections decides, not the order in which sections were ticked: with
  // "direction" and "expertise" visible, general paragraphs go to "expertise". If none of the four
  // is visible, they are left out.
  const general = generalSections.find((section) => visible.includes(section));

  return texts.flatMap((text, index): PlacedParagraph[] => {
    // Ids without an eligible claim, or whose claim has no section, drop out before the sections
    // are compared. With sources in "career", "career" and none, the paragraph still counts as one
    // of "career".
    const known = (isAttributed ? (attributed[index]?.source_ids ?? []) : []).flatMap((id) => {
      const claim = sources.get(id);
      const section = claim && sectionOf(claim);
      return section ? [{ id, section }] : [];
    });
    const [first] = known;
    // All remaining sources must agree. A paragraph on a job and a skill has "career" and
    // "expertise", so it falls through to the general section and loses its source ids.
    if (first && known.every(({ section }) => section === first.section)) {
      const { section } = first;
      // A paragraph of a hidden section is dropped here and must not fall through to the general
      // one, where it would be shown after all.
      if (!visible.includes(section)) return [];
      const sourceIds = known.map(({ id }) => id);
      return [{ text, section, heading: sectionHeadings[section], sourceIds }];
    }
    return general ? [{ text, section: general, heading: generalHeading, sourceIds: [] }] : [];
  });
}

/**
 * All three are needed: a story with both texts but a blank approval date counts as not published.
 */
const isPublished = ({ story }: MirelPresentationInput): boolean =>
  isPresent(story?.approved_at) &&
  isPresent(story?.short_introduction) &&
  isPresent(story?.full_biography);

/**
 * The lists are filtered separately, so one claim can stand in both: education with a start date
 * is a credential and also an entry in the timeline. The timeline needs its switch and its visible
 * section together.
 */
function credentialsAndTimeline(input: MirelPresentationInput) {
  const { visibleSections, timelineEnabled } = input.choices ?? noChoices;
  const sources = eligibleSources(input);
  const shows = (section: PresentationSection) => visibleSections.includes(section);
  return {
    credentials: shows('credentials')
      ? sources.filter((claim) => sectionOf(claim) === 'credentials')
      : [],
    timeline: timelineEnabled && shows('timeline') ? newestFirst(sources.filter(isTimed)) : [],
  };
}

/** Those without a start come last. */
const newestFirst = (claims: MirelClaim[]) =>
  claims.sort((one, other) =>
    one.start_date === other.start_date ? 0 : one.start_date > other.start_date ? -1 : 1,
  );

export function buildMirelPresentation(input: MirelPresentationInput): MirelPresentation {
  const { story, choices, displayName, professionalTitle, portraitUrl } = input;
  if (!story || !isPublished(input)) {
    return {
      status: 'not_published',
      name: null,
      title: null,
      portrait: null,
      shortText: '',
      sections: [],
      credentials: [],
      timeline: [],
    };
  }
  const { visibleSections, nameApproved, titleApproved, portraitApproved } = choices ?? noChoices;
  const shortText = bounded(story.short_introduction, longest.short);
  const storySections: StorySection[] = [];
  for (const { text, section, heading } of placeParagraphs(input)) {
    const last = storySections.at(-1);
    // Only neighbours are joined, which keeps the order of the story. The heading is compared too,
    // because general paragraphs can borrow the id "career": career, general, career gives three
    // sections with the same id, so ids aren't unique in the list.
    if (last?.id === section && last.heading === heading) last.paragraphs.push(text);
    else storySections.push({ id: section, heading, paragraphs: [text] });
  }
  const introduction: StorySection = {
    id: 'introduction',
    heading: sectionHeadings.introduction,
    paragraphs: [shortText],
  };
  return {
    status: 'published',
    name: (nameApproved && bounded(displayName, longest.name)) || null,
    title: (titleApproved && bounded(professionalTitle, longest.title)) || null,
    portrait: portraitApproved && portraitUrl?.startsWith('https://') ? portraitUrl : null,
    shortText,
    sections: [
      ...(visibleSections.includes('introduction') ? [introduction] : []),
      ...storySections,
    ],
    ...credentialsAndTimeline(input),
    style: story.style || 'general',
  };
}

/** What is left of a biography for readers: nothing else may leave the server. */
export function withoutHidden(input: MirelPresentationInput): MirelPresentationInput {
  const { story } = input;
  const choices = input.choices ?? noChoices;
  if (!story) return input;
  const { credentials, timeline } = credentialsAndTimeline(input);
  const placed = placeParagraphs(input);
  // Claims count as shown if a placed paragraph names them or one of the two lists holds them.
  // General paragraphs add none, as their source ids are empty.
  const shown = new Set([
    ...placed.flatMap(({ sourceIds }) => sourceIds),
    ...[...credentials, ...timeline].map(({ id }) => id),
  ]);
  // If every paragraph was hidden, an empty full text would make isPublished fail when the view is
  // built from this result, so the short introduction takes its place.
  const paragraphs = placed.length
    ? placed.map(({ text, sourceIds }) => ({ text, source_ids: sourceIds }))
    : // A biography is never without a text.
      paragraphsOf(story.short_introduction).map((text) => ({ text, source_ids: [] }));
  // Text and paragraphs are written from the same list, joined by blank lines, so they match again
  // when placeParagraphs compares them. The claim ids and the sources are cut by the same set,
  // because eligibleSources needs a claim in both.
  return {
    story: {
      ...story,
      full_biography: paragraphs.map(({ text }) => text).join('\n\n'),
      paragraphs,
      source_claim_ids: story.source_claim_ids.filter((id) => shown.has(id)),
    },
    displayName: choices.nameApproved ? input.displayName : '',
    professionalTitle: choices.titleApproved ? input.professionalTitle : '',
    portraitUrl: choices.portraitApproved ? input.portraitUrl : '',
    sources: input.sources.filter(({ id }) => shown.has(id)),
    choices,
  };
}

interface TrustLabel {
  text: string;
  isVerified: boolean;
}

type Trust = Pick<MirelClaim, 'verification_status' | 'attestation_status'>;

const checked: Record<string, string> = {
  orvanta_verified: 'Orvanta verified',
  source_verified: 'Source verified',
};

/** Who has checked a claim, if anybody has. */
export const checkedBy = ({ verification_status }: Pick<Trust, 'verification_status'>) =>
  Object.hasOwn(checked, verification_status) ? checked[verification_status] : undefined;

/**
 * A check by name wins over attestation: a claim that is "source_verified" and
 * "community_attested" reads "Source verified". Attestation alone changes the text but leaves
 * isVerified false.
 */
export function mirelTrustLabel(claim: Trust): TrustLabel {
  const text = checkedBy(claim);
  if (text) return { text, isVerified: true };
  const isAttested = claim.attestation_status === 'community_attested';
  return { text: isAttested ? 'Community attested' : 'Claimed · not verified', isVerified: false };
}

/** What somebody does, from what they claim: "Tailoring · Pattern cutting". */
export const headlineOf = (claims: readonly MirelClaim[]): string =>
  claims
    .filter(({ category, claim_type }) => identityCategories.includes(category || claim_type))
    .map(({ structured_data: { specialisation, profession } }) => specialisation || profession)
    .filter(Boolean)
    .join(' · ');

/**
 * Compared with a claim's category, or with its type where the category is empty.
 */
export const identityCategories = ['professional_identity', 'profession', 'specialisation'];
