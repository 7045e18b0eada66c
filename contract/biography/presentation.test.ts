/*
 * Checks how an approved story and its source claims become the presentation that others see, and
 * what is removed from the input before it leaves the server. One set of claims and paragraphs
 * feeds all cases; they differ in the visible sections and in single story fields. The last test
 * ties both functions together: building from the reduced input must give the same result as
 * building from the whole.
 */
import { buildMirelPresentation, longest, withoutHidden } from './presentation';
import { type MirelPresentationInput, mirelClaim, presentationSections } from './records';

/**
 * Each claim stands for one case: "next" has only a start, "last" only an end, "skill" and
 * "school" no dates, and "secret" is sensitive. Verifying turns these short records into full
 * claims, as the builder would receive them.
 */
const claims = [
  { id: 'job', category: 'employment', start_date: '2013-01-01', end_date: '2017-12-31' },
  { id: 'next', category: 'employment', start_date: '2018-01-01' },
  { id: 'last', category: 'employment', end_date: '2024-12-31' },
  { id: 'skill', category: 'skill' },
  { id: 'school', category: 'education' },
  { id: 'secret', category: 'skill', sensitive: true },
].map((claim) => mirelClaim.verify({ statement: `About ${claim.id}.`, ...claim }));

/**
 * A paragraph followed by the ids of the claims it rests on. "Job and skill." has sources from two
 * sections, which no single section can claim.
 */
const texts: [text: string, ...sources: string[]][] = [
  ['First job.', 'job'],
  ['Second job.', 'next'],
  ['Skill.', 'skill'],
  ['Job and skill.', 'job', 'skill'],
  ['School.', 'school'],
  ['Secret.', 'secret'],
];

/**
 * The full biography and the list of paragraphs are made from the same texts, so that they match
 * one to one. A case that overrides only one of them breaks this match on purpose.
 */
const inputWith = (
  visibleSections: readonly string[],
  story: Partial<NonNullable<MirelPresentationInput['story']>> = {},
): MirelPresentationInput => ({
  story: {
    short_introduction: 'A tailor.',
    full_biography: texts.map(([text]) => text).join('\n \n'),
    paragraphs: texts.map(([text, ...source_ids]) => ({ text, source_ids })),
    source_claim_ids: claims.map(({ id }) => id),
    approved_at: '2026-11-18T10:00:00Z',
    style: '',
    ...story,
  },
  displayName: 'Ada Nwosu',
  professionalTitle: 'Tailor',
  portraitUrl: 'http://example.org/ada.jpg',
  sources: claims,
  choices: {
    nameApproved: true,
    titleApproved: false,
    portraitApproved: true,
    visibleSections: [...visibleSections],
    timelineEnabled: true,
  },
});

/**
 * Reduces a presentation to its headings and paragraphs, without the introduction, so that the
 * expected values stay short.
 */
const storyOf = (input: MirelPresentationInput) =>
  buildMirelPresentation(input)
    .sections.filter(({ id }) => id !== 'introduction')
    .map(({ heading, paragraphs }) => [heading, ...paragraphs]);

test('paragraphs stand in the sections of their sources', () => {
  const all = inputWith(presentationSections);
  // Neighbours of one section share a heading, but the order of the story is kept: "Professional
  // story" comes twice because "School." stands between its two paragraphs. Mixed sources and the
  // sensitive claim both lead to that general heading.
  expect(storyOf(all)).toEqual([
    ['Career journey', 'First job.', 'Second job.'],
    ['Expertise & specialisation', 'Skill.'],
    ['Professional story', 'Job and skill.'],
    ['Qualifications & credentials', 'School.'],
    ['Professional story', 'Secret.'],
  ]);
  // The title is null because it was not approved. The timeline runs from the latest start to the
  // earliest, 2018 before 2013, and the claim without a start comes last; claims without dates are
  // not in it.
  expect(buildMirelPresentation(all)).toMatchObject({
    status: 'published',
    name: 'Ada Nwosu',
    title: null,
    portrait: null,
    style: 'general',
    credentials: [{ id: 'school' }],
    timeline: [{ id: 'next' }, { id: 'job' }, { id: 'last' }],
  });
  // One paragraph too few: none is attributed.
  const paragraphs = all.story?.paragraphs?.slice(1);
  // Six texts against five paragraphs: all six remain, in order, under the general heading.
  expect(storyOf(inputWith(presentationSections, { paragraphs }))).toEqual([
    ['Professional story', ...texts.map(([text]) => text)],
  ]);
  expect(storyOf(inputWith(['introduction']))).toEqual([]);
});

test('texts that are too long are left out, and without both texts there is nothing', () => {
  // One character above the limit is enough to lose the whole text; it is not cut to fit.
  const full_biography = 'x'.repeat(longest.full + 1);
  expect(storyOf(inputWith(presentationSections, { full_biography }))).toEqual([]);
  const short_introduction = 'x'.repeat(longest.short + 1);
  const long = buildMirelPresentation(inputWith(['introduction'], { short_introduction }));
  expect(long).toMatchObject({ status: 'published', sections: [{ paragraphs: [''] }] });
  // The short introduction is still there, yet a blank full biography alone keeps the presentation
  // from being published.
  const blank = buildMirelPresentation(inputWith(['introduction'], { full_biography: ' ' }));
  expect(blank.status).toBe('not_published');
});

// The cases run from all sections to a few, so that the career and the credentials are each both
// shown and hidden.
test.each([
  [presentationSections],
  [['introduction', 'career']],
  [['introduction', 'credentials', 'timeline']],
  [['introduction', 'milestones']],
])('what leaves the server looks the same, and holds no more: %j', (visible) => {
  const input = inputWith(visible);
  const sent = withoutHidden(input);
  // Whoever receives the reduced input must see no difference, so nothing that a visible section
  // needs may be missing from it.
  expect(buildMirelPresentation(sent)).toEqual(buildMirelPresentation(input));
  const isShown = (section: string) => visible.some((one) => one === section);
  // Searches the whole serialized input, so a hidden text is found in whichever field it remains:
  // the full biography, a paragraph or a source.
  expect(JSON.stringify(sent).includes('First job')).toBe(isShown('career'));
  expect(JSON.stringify(sent).includes('About school')).toBe(isShown('credentials'));
  // Holds even where all sections are visible: the statement of a sensitive claim is not sent at
  // all.
  expect(JSON.stringify(sent)).not.toContain('About secret');
});
