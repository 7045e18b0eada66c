import { createStore, type StoreApi } from 'zustand/vanilla';

import type { HumanVerificationProgress } from '@/contract/verification/records';
import { applicantCountry, isNigerianCard, openParts } from '@/contract/verification/rules';
import { failureText } from '../failureText';
import { getCurrentHumanVerification, getHumanVerificationProgress } from '../requests/cases';

/** What keeps the person from going on while it runs. */
type Work = 'nin' | 'front' | 'back' | 'live' | 'register';

export interface DocumentsState {
  isLoading: boolean;
  /** What the server has; null before there is a case. */
  progress: HumanVerificationProgress | null;
  /** Documents that went up since the screen opened. The case doesn't name them yet. */
  uploadIds: { front?: string; back?: string };
  /** The recording of this visit, once it is up together with the image from it. */
  live: { videoId: string; frameId: string; isRegistered: boolean } | null;
  running: ReadonlySet<Work>;
  error: string;
}

export interface Documents {
  store: StoreApi<DocumentsState>;
  /** What is up of the recording that is being submitted. */
  capture: { videoId?: string; frameId?: string };
}

export const createDocuments = (): Documents => ({
  store: createStore<DocumentsState>(() => ({
    isLoading: true,
    progress: null,
    uploadIds: {},
    live: null,
    running: new Set(),
    error: '',
  })),
  capture: {},
});

export async function loadDocuments({ store }: Documents): Promise<void> {
  try {
    const { case: current } = await getCurrentHumanVerification();
    if (!current) return;
    const { progress } = await getHumanVerificationProgress(current.id);
    store.setState({ progress });
  } catch (error) {
    store.setState({ error: failureText(error, 'Unable to load verification case.') });
  } finally {
    store.setState({ isLoading: false });
  }
}

const nothingOpen = { nin: false, document: false, face: false };

/** What the person may do here, and what is done. */
export function describeDocuments({ progress, uploadIds, live, running }: DocumentsState) {
  const country = progress ? applicantCountry(progress) : '';
  const hasDocument = isNigerianCard(progress?.document);
  const hasFace = progress?.face?.method === 'guided_live_capture';
  const isFaceAskedFor = progress?.correction?.sections.includes('face_capture') === true;
  const isFaceDone = live?.isRegistered === true || (hasFace && !isFaceAskedFor);
  const hasEvidence =
    (uploadIds.front !== undefined || hasDocument) &&
    isFaceDone &&
    (country !== 'NG' || progress?.nin !== undefined);
  return {
    country,
    hasDocument,
    hasFace,
    isFaceDone,
    open: progress ? openParts(progress) : nothingOpen,
    isComplete: hasEvidence && country === 'NG',
    canGoOn: hasEvidence && country !== '' && !progress?.locked && running.size === 0,
  };
}

/** Several things may run side by side, each only once. Failures show on the page. */
export async function whileRunning(
  { store }: Documents,
  work: Work,
  fallback: string,
  run: () => Promise<void>,
): Promise<boolean> {
  if (store.getState().running.has(work)) return false;
  store.setState(({ running }) => ({ running: new Set(running).add(work), error: '' }));
  try {
    await run();
    return true;
  } catch (error) {
    store.setState({ error: failureText(error, fallback) });
    return false;
  } finally {
    store.setState(({ running }) => ({
      running: new Set([...running].filter((other) => other !== work)),
    }));
  }
}
