import type { Facts, JourneyStep, MirelJourney, NewClaim } from '@/contract/biography/records';
import { sentenceOf, withoutStop } from '@/contract/biography/sentences';
import { reasonOf } from '@/server/requestErrors';
import { MIREL_JOURNEY_NODES } from './nodes';

export const firstNode = 'presence.title';
export const lastNode = 'journey.complete';
/** Not an answer: it opens a field for one. */
export const ownWords = 'Tell it my way';
/** Stands for the answer to a question that somebody has passed over. */
export const skipped = 'Skipped';

export function nextNode(key: string, answer: string): string {
  const node = MIREL_JOURNEY_NODES[key];
  return (node?.branch?.when(answer) ? node.branch.next : node?.next) ?? lastNode;
}

export const factKey = (key: string): string => MIREL_JOURNEY_NODES[key]?.fact ?? key;

/** What one can be within a profession, by a word in its name. The first that fits counts. */
const directions: [word: string, choices: readonly string[]][] = [
  [
    'biology',
    [
      'Microbiology',
      'Ecology',
      'Genetics',
      'Biochemistry',
      'Biomedical science',
      'Marine Biology',
      ownWords,
    ],
  ],
  [
    'technology',
    [
      'Software development',
      'Data / AI',
      'Cybersecurity',
      'Product / UX',
      'Networks & infrastructure',
      'Technical operations',
      ownWords,
    ],
  ],
  [
    'business',
    [
      'Entrepreneurship',
      'Finance',
      'Operations',
      'Sales & marketing',
      'Strategy / consulting',
      'Business development',
      ownWords,
    ],
  ],
  [
    'fashion',
    [
      'Bespoke tailoring',
      'Fashion design',
      'Pattern cutting',
      'Garment production',
      'Alterations & fittings',
      'Fashion business',
      ownWords,
    ],
  ],
  [
    '',
    [
      'A specialist practice',
      'A technical practice',
      'A management path',
      'A creative path',
      'A service-based path',
      ownWords,
    ],
  ],
];

export function choicesFor(key: string, facts: Facts): readonly string[] {
  const choices = MIREL_JOURNEY_NODES[key]?.choices ?? [];
  if (key !== 'identity.depth') return choices;
  const profession = (facts.profession ?? '').toLowerCase();
  return directions.find(([word]) => profession.includes(word))?.[1] ?? choices;
}

/** The facts with which a question is answered or skipped. */
export function factsAt(key: string, facts: Facts): Facts {
  const forgotten = MIREL_JOURNEY_NODES[key]?.forgets ?? [];
  return Object.fromEntries(Object.entries(facts).filter(([fact]) => !forgotten.includes(fact)));
}

interface ClaimForm {
  category: string;
  /** A part is empty if its question was skipped. Empty as a whole, the answer stands for it. */
  statement: (facts: Facts, answer: string) => string;
  /** The details, each from a fact. */
  details: Record<string, string>;
  /** The detail that the answer itself is. */
  answerAs: string;
}

const part = (text: string | undefined, sentence: (part: string) => string) =>
  text ? sentence(withoutStop(text)) : '';
const joined = (glue: string, ...parts: (string | undefined)[]) =>
  parts.flatMap((one) => withoutStop(one ?? '') || []).join(glue);

const claimForms: Partial<Record<string, ClaimForm>> = {
  'identity.field': {
    category: 'profession',
    statement: (_facts, answer) => `My professional field is ${withoutStop(answer)}.`,
    details: {},
    answerAs: 'profession',
  },
  'identity.depth': {
    category: 'specialisation',
    statement: (_facts, answer) =>
      `${withoutStop(answer)} is part of my professional specialisation.`,
    details: { profession: 'profession' },
    answerAs: 'specialisation',
  },
  'skills.experience': {
    category: 'skill',
    statement: ({ skill }) => part(skill, (name) => `${name} is part of my practical capability.`),
    details: { skill: 'skill', capability: 'skillDepth' },
    answerAs: 'learning_and_experience',
  },
  'language.use': {
    category: 'language',
    statement: ({ language }) => part(language, (name) => `I use ${name}.`),
    details: { language: 'language', abilities: 'languageAbilities' },
    answerAs: 'professional_use',
  },
  'employment.contribution': {
    category: 'employment',
    statement: ({ employmentRole, employmentOrganisation }) =>
      joined(' at ', employmentRole, employmentOrganisation),
    details: {
      work_type: 'employmentType',
      organisation: 'employmentOrganisation',
      role: 'employmentRole',
      period: 'employmentPeriod',
    },
    answerAs: 'responsibilities',
  },
  'education.period': {
    category: 'education',
    statement: ({ educationQualification, educationInstitution }) =>
      joined(' — ', educationQualification, educationInstitution),
    details: {
      learning_type: 'educationType',
      institution: 'educationInstitution',
      qualification: 'educationQualification',
    },
    answerAs: 'period',
  },
  'project.outcome': {
    category: 'project_portfolio',
    statement: ({ projectName, projectRole }) => joined(' — ', projectName, projectRole),
    details: { name: 'projectName', role: 'projectRole' },
    answerAs: 'outcome',
  },
  'achievement.when': {
    category: 'achievement',
    statement: ({ achievement }) => achievement ?? '',
    details: { achievement: 'achievement' },
    answerAs: 'when_and_issuer',
  },
};

/** The claim that an answer completes, if it does. */
export function claimFor(key: string, answer: string, facts: Facts): NewClaim | undefined {
  const form = claimForms[key];
  if (!form) return undefined;
  const { category, statement, details, answerAs } = form;
  const known = Object.entries(details).flatMap(([name, fact]) =>
    facts[fact] ? [[name, facts[fact]]] : [],
  );
  return {
    category,
    claimType: category,
    statement: sentenceOf(statement(facts, answer) || answer),
    structuredData: { ...Object.fromEntries(known), [answerAs]: answer },
  };
}

/** An answer to which somebody went back. */
type UndoneStep = Pick<JourneyStep, 'node' | 'claimId'>;

/** The last one is the next on the way forward. */
const undoneIn = ({ biographyState }: MirelJourney) =>
  (biographyState.undone ?? []) as readonly UndoneStep[];

/** Remembers an answer to which somebody goes back, so that the next one corrects its claim. */
export const withUndone = (
  journey: MirelJourney,
  { node, claimId }: JourneyStep,
): MirelJourney['biographyState'] => ({
  ...journey.biographyState,
  undone: [...undoneIn(journey), { node, claimId }],
});

/**
 * The claim that the open question's answer corrects, and what is left to correct after it. Whoever
 * takes another way than before tells something else: the claims of the former way stay.
 */
export function correctedBy(journey: MirelJourney, next: string) {
  const undone = undoneIn(journey);
  const step = undone.at(-1);
  if (step?.node !== journey.currentNodeKey) return { corrected: [], undone: [] };
  const rest = undone.slice(0, -1);
  return {
    corrected: step.claimId ? [step.claimId] : [],
    undone: rest.at(-1)?.node === next ? rest : [],
  };
}

/** Any answer to these makes a chapter done. */
const judgedFacts: Partial<Record<string, readonly string[]>> = {
  'Professional Presence': ['professionalCaption', 'professionalAddress'],
  'Your Beginning': ['profession', 'specialisation'],
  'Skills & Craft': ['skillExperience'],
  'Languages & Communication': ['languageUse', 'languageChoice'],
  "Where You've Worked": ['employmentContribution'],
  'Learning & Development': ['educationPeriod'],
  "What You've Built": ['projectChoice'],
  'Your Achievements': ['achievementChoice'],
  'Your Orvanta Journey': ['orvantaChoice'],
};

export type ChapterStatus = 'done' | 'skipped' | 'active' | 'future';

export function chapterStatus(
  chapter: string,
  journey: Pick<MirelJourney, 'chapterStates' | 'establishedFacts' | 'currentChapter'>,
): ChapterStatus {
  const state = journey.chapterStates[chapter];
  if (state === 'skipped') return 'skipped';
  const isAnswered = judgedFacts[chapter]?.some((fact) => journey.establishedFacts[fact]);
  if (state === 'completed' || isAnswered) return 'done';
  return journey.currentChapter === chapter ? 'active' : 'future';
}

export interface SaveWarning {
  /** Human Verification would help. */
  blocked: boolean;
  message: string;
}

/** By what the server said. The first that fits counts. */
const saveWarnings: [reason: RegExp, warning: SaveWarning][] = [
  [
    /human verification|command center|pop authorization|403|forbidden/i,
    {
      blocked: true,
      message:
        'This professional story is saved on this phone only. Orvanta requires Human Verification or authorized Ridaviv Ozozaz PoP before it can save professional information online.',
    },
  ],
  [
    /401|unauthorized|session|authentication/i,
    {
      blocked: false,
      message:
        'Orvanta cannot confirm your login to save this story online. Your progress remains only on this phone until you sign in again.',
    },
  ],
  [
    /^/,
    {
      blocked: false,
      message:
        'Orvanta could not confirm this story was saved online. Your progress is on this phone; it will retry when the connection is available.',
    },
  ],
];

const noWarning: SaveWarning = { blocked: false, message: '' };

export const explainCheckpointFailure = (error: unknown): SaveWarning =>
  saveWarnings.find(([reason]) => reason.test(reasonOf(error)))?.[1] ?? noWarning;
