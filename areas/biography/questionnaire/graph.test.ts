/*
 * Pins the rules by which the questionnaire moves and interprets answers: the next question, the
 * choices offered, the facts kept, the claim an answer completes, the status of a chapter and the
 * warning for a failed save. The functions are called directly with small facts or journeys, but
 * run against the real nodes and chapters. Adding, removing or reordering questions can therefore
 * change the expected counts and routes here.
 */
import type { Facts } from '@/contract/biography/records';
import {
  chapterStatus,
  choicesFor,
  claimFor,
  explainCheckpointFailure,
  factKey,
  factsAt,
  nextNode,
} from './graph';
import { MIREL_CHAPTERS, MIREL_JOURNEY_NODES } from './nodes';

/** The questions that somebody passes who answers so. */
function pass(answerTo: (key: string) => string): string[] {
  // Both ends are part of the result. The walk stops only at `journey.complete`, so a route that
  // never gets there would hang the test.
  const passed = ['presence.title'];
  for (let key = 'presence.title'; key !== 'journey.complete'; ) {
    key = nextNode(key, answerTo(key));
    passed.push(key);
  }
  return passed;
}

test('the questionnaire leads through all questions, or past whole chapters', () => {
  const keys = Object.keys(MIREL_JOURNEY_NODES);
  expect([keys.length, MIREL_CHAPTERS.length]).toEqual([39, 9]);
  // Needs the full choice for `language.has`, since any other text passes over the language
  // questions. “Told” triggers no loop, so every key occurs once, in the order of declaration.
  expect(pass((key) => (key === 'language.has' ? 'Yes — add a language' : 'Told'))).toEqual(keys);
  // Declining leaves out 12 of the 39 questions.
  expect(pass(() => 'Not yet')).toHaveLength(27);
});

// Branches differ in how strictly they compare: “Add another skill” must match in case, while “NOT
// YET” counts in capitals but “Not yet.” with a stop does not.
test.each([
  ['skills.more', 'Add another skill', 'skills.primary'],
  ['skills.more', 'add another skill', 'language.has'],
  ['language.has', 'Yes — add a language', 'language.name'],
  ['language.has', 'yes', 'employment.type'],
  ['project.has', 'NOT YET', 'achievement.has'],
  ['project.has', 'Not yet.', 'project.name'],
  ['employment.more', 'Add another experience', 'employment.type'],
  ['journey.complete', 'Finish for now', 'journey.complete'],
  ['no such question', '', 'journey.complete'],
])('after %s, “%s” leads to %s', (key, answer, next) => {
  expect(nextNode(key, answer)).toBe(next);
});

// The order of the directions matters: the second profession contains both “technology” and
// “business”, and technology is listed first. “Biotechnology” contains “technology” but not
// “biology”.
test.each([
  ['Fashion & Tailoring', 'Bespoke tailoring'],
  ['Information Technology and Business', 'Software development'],
  ['Biotechnology', 'Software development'],
  [undefined, 'A specialist practice'],
])('the profession %s has directions such as %s', (profession, first) => {
  const facts: Facts = profession ? { profession } : {};
  expect(choicesFor('identity.depth', facts)[0]).toBe(first);
});

// The statement is tidied while the details keep the raw text: “tailor. ” becomes “Tailor at …”
// but stays as typed under `role`. A missing part takes its glue with it, and without any part the
// answer becomes the statement.
test.each<[key: string, answer: string, facts: Facts, statement: string, details: object]>([
  [
    'employment.contribution',
    'I cut.',
    {
      employmentRole: 'tailor. ',
      employmentOrganisation: 'Nwosu Bespoke',
      employmentPeriod: '2014',
    },
    'Tailor at Nwosu Bespoke.',
    { role: 'tailor. ', organisation: 'Nwosu Bespoke', period: '2014', responsibilities: 'I cut.' },
  ],
  ['employment.contribution', 'I cut.', {}, 'I cut.', { responsibilities: 'I cut.' }],
  [
    'education.period',
    '2012',
    { educationInstitution: 'Yaba Tech.' },
    'Yaba Tech.',
    { institution: 'Yaba Tech.', period: '2012' },
  ],
  ['achievement.when', '2025', {}, '2025.', { when_and_issuer: '2025' }],
  [
    'skills.experience',
    'At school',
    { skill: 'iOS apps' },
    'iOS apps is part of my practical capability.',
    { skill: 'iOS apps', learning_and_experience: 'At school' },
  ],
])('the answer to %s makes a claim of the parts that exist', (key, answer, facts, ...claim) => {
  const { statement, structuredData } = claimFor(key, answer, facts) ?? {};
  expect([statement, structuredData]).toEqual(claim);
});

test('a loop begins without the facts of the last round', () => {
  const facts = { employmentRole: 'Tailor', employmentContribution: 'I cut.', skill: 'Cutting' };
  const { employmentRole, ...others } = facts;
  // Only the role goes. The contribution outlasts the new round, and `chapterStatus` judges the
  // work chapter by it.
  expect(factsAt('employment.type', facts)).toEqual(others);
  expect(factsAt('employment.role', facts)).toEqual(facts);
  // A question without a fact name of its own is filed under its key.
  expect([factKey('employment.role'), factKey('employment.more')]).toEqual([
    'employmentRole',
    'employment.more',
  ]);
});

test('chapters are skipped, done or still to come', () => {
  // A skipped state outweighs the answered `skillExperience`, whereas “No” to languages is an
  // answer like any other and makes that chapter done.
  const journey = {
    chapterStates: { 'Skills & Craft': 'skipped', 'Your Beginning': 'completed' },
    establishedFacts: { skillExperience: 'Years', languageChoice: 'No' },
    currentChapter: "Where You've Worked",
  };
  expect(MIREL_CHAPTERS.slice(1, 6).map((chapter) => chapterStatus(chapter, journey))).toEqual([
    'done',
    'skipped',
    'done',
    'active',
    'future',
  ]);
});

// The third reason fits two patterns, “403” and “session”; the one for verification is tried
// first. Reasons that fit neither, even an empty one, get the retry message.
test.each([
  ['Mirel request failed (403)', true, 'Human Verification or authorized'],
  ['Mirel request failed (401)', false, 'sign in again'],
  ['403: no session', true, 'Human Verification or authorized'],
  ['Network request failed', false, 'will retry'],
  ['', false, 'will retry'],
])('“%s” is explained', (reason, blocked, words) => {
  const warning = explainCheckpointFailure(new Error(reason));
  expect(warning).toEqual({ blocked, message: expect.stringContaining(words) });
});
