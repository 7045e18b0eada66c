import { createStore, type StoreApi } from 'zustand/vanilla';

import { notices } from '@/contract/verification/notices';
import {
  type ClaimField,
  claimColumns,
  type HumanVerificationCase,
  type HumanVerificationClaims,
  type HumanVerificationProgress,
} from '@/contract/verification/records';
import { failureText } from '../failureText';
import { emptyClaims } from './claimQuestions';

export type JourneyPhase = 'welcome' | 'consent' | 'claims' | 'review' | 'saved' | 'status';

export interface JourneyState {
  /** The first look at what the server has. */
  isLoading: boolean;
  phase: JourneyPhase;
  case: HumanVerificationCase | null;
  consentIndex: number;
  claimIndex: number;
  claims: HumanVerificationClaims;
  /** The server has the claims: this phone needs to keep none. */
  areClaimsSaved: boolean;
  /** What the office asked for, and whether that includes the personal details. */
  correctionReason: string;
  personalDetailsEditable: boolean;
  isBusy: boolean;
  error: string;
  /** Each press for news starts the status check anew. */
  refreshCount: number;
}

export interface Journey {
  store: StoreApi<JourneyState>;
}

/** A person's way through the verification, up to the documents, and back to see what became of it. */
export const createJourney = (): Journey => ({
  store: createStore<JourneyState>(() => ({
    isLoading: true,
    phase: 'welcome',
    case: null,
    consentIndex: 0,
    claimIndex: 0,
    claims: emptyClaims,
    areClaimsSaved: false,
    correctionReason: '',
    personalDetailsEditable: true,
    isBusy: false,
    error: '',
    refreshCount: 0,
  })),
});

/** Runs what the page's button does. It waits meanwhile, and a failure shows on the same page. */
export async function whileBusy(
  { store }: Journey,
  fallback: string,
  run: () => Promise<void>,
): Promise<void> {
  if (store.getState().isBusy) return;
  store.setState({ isBusy: true, error: '' });
  try {
    await run();
  } catch (error) {
    store.setState({ error: failureText(error, fallback) });
  } finally {
    store.setState({ isBusy: false });
  }
}

/** The answers as the server has them. */
export function readClaims({ claims }: HumanVerificationProgress): HumanVerificationClaims {
  const fields = Object.keys(claimColumns) as ClaimField[];
  const answers = fields.map((field) => [field, claims?.[claimColumns[field]] ?? '']);
  return Object.fromEntries(answers);
}

/** What a correction says about the questions of this screen. */
export function readCorrection({ correction }: HumanVerificationProgress) {
  const isReopened = correction?.sections.includes('personal_information') === true;
  return {
    isReopened,
    correctionReason: correction?.reason ?? '',
    personalDetailsEditable: !correction || isReopened,
  };
}

/** Where the person goes on, by what the server has of the case. */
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
