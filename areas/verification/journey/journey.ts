import { createStore, type StoreApi } from 'zustand/vanilla';

import { notices } from '@/contract/verification/notices';
import {
  type CaseSection,
  type ClaimField,
  claimColumns,
  type HumanVerificationCase,
  type HumanVerificationClaims,
  type HumanVerificationProgress,
} from '@/contract/verification/records';
import { countEvidence, isAskedAgain, openParts } from '@/contract/verification/rules';
import { createTasks, type Tasks } from '@/store/tasks';
import { emptyClaims } from './claimQuestions';

export type JourneyPhase = 'welcome' | 'consent' | 'claims' | 'review' | 'saved' | 'status';

export interface JourneyState {
  /** Null until the case has been loaded. */
  phase: JourneyPhase | null;
  case: HumanVerificationCase | null;
  consentIndex: number;
  claimIndex: number;
  claims: HumanVerificationClaims;
  /** The server has the claims, so no draft is kept. */
  areClaimsSaved: boolean;
  /** How many parts of the evidence are there. */
  evidenceCount: number;
  /** What the office has written: why it asks for a correction, or why it has rejected the case. */
  correctionReason: string;
  /** What the person is to correct. */
  correctionSections: readonly CaseSection[];
  /** Those of them that aren't corrected yet. */
  waitingSections: readonly CaseSection[];
  personalDetailsEditable: boolean;
  /** False while another screen lies above, such as that of the documents. */
  isSeen: boolean;
  /** Increased to check the status at once. */
  refreshCount: number;
}

export interface Journey {
  store: StoreApi<JourneyState>;
  tasks: Tasks;
}

/** The consents, the questions and the status of a case. Documents and locations have their own screens. */
export const createJourney = (): Journey => ({
  store: createStore<JourneyState>(() => ({
    phase: null,
    case: null,
    consentIndex: 0,
    claimIndex: 0,
    claims: emptyClaims,
    areClaimsSaved: false,
    evidenceCount: 0,
    correctionReason: '',
    correctionSections: [],
    waitingSections: [],
    personalDetailsEditable: true,
    isSeen: true,
    refreshCount: 0,
  })),
  tasks: createTasks(),
});

export function readClaims({ claims }: HumanVerificationProgress): HumanVerificationClaims {
  const fields = Object.keys(claimColumns) as ClaimField[];
  const answers = fields.map((field) => [field, claims?.[claimColumns[field]] ?? '']);
  return Object.fromEntries(answers);
}

export function readCorrection(progress: HumanVerificationProgress) {
  const { correction } = progress;
  return {
    /** The questions come first, until they are answered anew. */
    isReopened: isAskedAgain(progress, 'personal_information'),
    evidenceCount: countEvidence(progress),
    correctionReason: correction?.reason ?? '',
    correctionSections: correction?.sections ?? [],
    waitingSections: correction?.waiting ?? [],
    personalDetailsEditable: openParts(progress).claims,
  };
}

/** The page where the person continues, with what it shows. */
export function placeIn(progress: HumanVerificationProgress): Partial<JourneyState> {
  const { claims, acceptedConsents, locked } = progress;
  const { isReopened, ...correction } = readCorrection(progress);
  const known = { ...correction, areClaimsSaved: Boolean(claims) };
  if (claims) {
    const phase = locked ? 'status' : isReopened ? 'review' : 'saved';
    return { ...known, phase, claims: readClaims(progress) };
  }
  if (locked) return { ...known, phase: 'status' };
  const consentIndex = notices.findIndex(({ type }) => !acceptedConsents.includes(type));
  return consentIndex < 0
    ? { ...known, phase: 'claims' }
    : { ...known, phase: 'consent', consentIndex };
}
