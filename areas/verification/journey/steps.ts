/*
 * Moves a person through the pages of a verification case: consents, claim questions, review and
 * saving. Each step takes the shared journey, reads its store, and writes the next phase or index
 * back, so the store alone decides which page comes next. Steps that need the server run inside
 * `tasks.run` and change the store only after the requests they depend on have succeeded, so a
 * failed request leaves the person where they were. Input that doesn't pass is reported through
 * `tasks.tell` and moves nothing.
 */
import { parseDob } from '@/contract/verification/dateOfBirth';
import { notices } from '@/contract/verification/notices';
import { openStatuses } from '@/contract/verification/records';
import {
  acceptHumanVerificationConsent,
  getHumanVerificationProgress,
  saveHumanVerificationClaims,
  startOrResumeHumanVerification,
} from '../requests/cases';
import { consentTo } from '../requests/notices';
import { claimQuestions, lastQuestion } from './claimQuestions';
import { clearHumanVerificationDraft, draftFor } from './draft';
import { type Journey, type JourneyPhase, placeIn } from './journey';

export const start = (journey: Journey): Promise<boolean> =>
  journey.tasks.run({ failure: 'Unable to begin verification.' }, async () => {
    // A locked case, or one whose status isn't open, goes straight to the status page, and its
    // progress isn't read.
    const { case: opened, locked } = await startOrResumeHumanVerification();
    if (locked || !openStatuses.includes(opened.status)) {
      journey.store.setState({ case: opened, phase: 'status' });
    } else {
      const { progress } = await getHumanVerificationProgress(opened.id);
      // Perhaps the case could not be loaded when the screen opened.
      const draft = await draftFor(progress);
      // The draft is spread last, so its values win over those from `placeIn`. Everything is
      // written in one update, so no page shows the case without its answers.
      journey.store.setState({ case: opened, ...placeIn(progress), ...draft });
    }
  });

export const acceptConsent = (journey: Journey): Promise<boolean> =>
  journey.tasks.run({ failure: 'Unable to record your choice.' }, async () => {
    const { case: current, consentIndex } = journey.store.getState();
    const notice = notices[consentIndex];
    if (!current || !notice) return;
    await acceptHumanVerificationConsent(current.id, consentTo(notice));
    // The index moves only once the server has the consent. With three notices, accepting index 1
    // shows index 2, and accepting index 2 gives 3, which is past the end, so the questions open.
    const next = consentIndex + 1;
    journey.store.setState(next < notices.length ? { consentIndex: next } : { phase: 'claims' });
  });

/** Opens a page of the journey, for example to correct an answer. */
export function goTo({ store, tasks }: Journey, phase: JourneyPhase, claimIndex = 0): void {
  // Without a `claimIndex` the questions restart at 0, whatever question was shown before.
  store.setState({ phase, claimIndex });
  tasks.clear();
}

/** Shows the next question, or the review after the last one. */
export function continueClaim({ store, tasks }: Journey): void {
  const { claimIndex, claims } = store.getState();
  const question = claimQuestions[claimIndex];
  if (!question) return;
  const answer = claims[question.field];
  // A date must parse even if its question is optional, as this check comes before the one for
  // optional answers.
  if (question.kind === 'date' && !parseDob(answer)) {
    tasks.tell('Select a valid date of birth, not a future date.');
  } else if (!question.isOptional && !answer.trim()) {
    tasks.tell('Please answer this question to continue.');
  } else if (claimIndex < lastQuestion) {
    store.setState({ claimIndex: claimIndex + 1 });
    tasks.clear();
  } else {
    store.setState({ phase: 'review' });
    tasks.clear();
  }
}

export async function saveClaims(journey: Journey): Promise<void> {
  const { store, tasks } = journey;
  const { case: current, claims, personalDetailsEditable } = store.getState();
  if (!current || !personalDetailsEditable) return;
  // Checked again here because `goTo` can open a page without passing through `continueClaim`.
  if (!parseDob(claims.dateOfBirth)) {
    tasks.tell('Select a valid date of birth before saving.');
    return;
  }
  await tasks.run({ failure: 'Unable to save your identity details.' }, async () => {
    await saveHumanVerificationClaims(current.id, claims);
    // The count is taken from the state at this moment, not from before the request. It becomes at
    // least 1: 0 turns into 1, while 3 stays 3.
    store.setState(({ evidenceCount }) => ({
      phase: 'saved',
      areClaimsSaved: true,
      evidenceCount: Math.max(1, evidenceCount),
    }));
    // The draft goes only after the server has the claims, otherwise a failed save would lose the
    // answers. A failure to delete it is ignored, as the save itself has succeeded.
    await clearHumanVerificationDraft(current.id).catch(() => {});
  });
}

/** Returns false if there is no previous page, so that the screen should close. */
export function stepBack({ store, tasks }: Journey): boolean {
  // The first question doesn't lead back to the consents: at index 0 both phases return false.
  // From the review it goes to the last question, not the first.
  const { phase, consentIndex, claimIndex } = store.getState();
  tasks.clear();
  if (phase === 'consent' && consentIndex > 0) store.setState({ consentIndex: consentIndex - 1 });
  else if (phase === 'claims' && claimIndex > 0) store.setState({ claimIndex: claimIndex - 1 });
  else if (phase === 'review') store.setState({ phase: 'claims', claimIndex: lastQuestion });
  else return false;
  return true;
}
