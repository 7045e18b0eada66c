import { createStore, type StoreApi } from 'zustand/vanilla';

import { keyedQueue } from '@/base/async';
import type { HumanVerificationProgress } from '@/contract/verification/records';
import {
  applicantCountry,
  isAskedAgain,
  isNigerianCard,
  openParts,
} from '@/contract/verification/rules';
import { createTasks, type Tasks } from '@/store/tasks';
import { loadOwnProgress } from '../requests/cases';

/** The person can't continue while one of these runs. */
type Step = 'nin' | 'front' | 'back' | 'register';

interface DocumentsState {
  /** Null without a case, undefined until that is known. */
  progress: HumanVerificationProgress | null | undefined;
  /** Added to the case since the screen opened. */
  uploadIds: { front?: string; back?: string };
  /** The new recording and the image from it. Only set when both are uploaded. */
  live: { videoId: string; frameId: string; isRegistered: boolean } | null;
}

export interface Documents {
  store: StoreApi<DocumentsState>;
  tasks: Tasks;
  /** The finished uploads of the current recording. */
  capture: { videoId?: string; frameId?: string };
  /** Both sides of a document are registered together, so one waits for the other. */
  enqueue: ReturnType<typeof keyedQueue>;
}

export const createDocuments = (): Documents => ({
  store: createStore<DocumentsState>(() => ({
    progress: undefined,
    uploadIds: {},
    live: null,
  })),
  tasks: createTasks(),
  capture: {},
  enqueue: keyedQueue(),
});

/** The key of the task that loads the case. */
export const loading = 'load';

export const loadDocuments = ({ store, tasks }: Documents): Promise<boolean> =>
  tasks.run({ key: loading, failure: 'Unable to load verification case.' }, async () =>
    store.setState({ progress: await loadOwnProgress() }),
  );

const nothingOpen = { nin: false, document: false, face: false };

/** What is done, and what the person may change. Nobody goes on while a step is `busy`. */
export function describeDocuments(
  { progress, uploadIds, live }: DocumentsState,
  busy: readonly string[] = [],
) {
  const country = progress ? applicantCountry(progress) : '';
  const hasDocument = isNigerianCard(progress?.document);
  const hasFace = progress?.face?.method === 'guided_live_capture';
  const isFaceAskedFor = Boolean(progress && isAskedAgain(progress, 'face_capture'));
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
    canGoOn: hasEvidence && country !== '' && !progress?.locked && !busy.length,
  };
}

/** Different steps may run at the same time. The last failure shows on the page. */
export function runStep(
  { tasks }: Documents,
  step: Step,
  failure: string,
  run: () => Promise<void>,
): Promise<boolean> {
  tasks.clear();
  return tasks.run({ key: step, failure, onFailure: (problem) => tasks.tell(problem) }, run);
}
