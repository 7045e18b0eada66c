/*
 * Runs the background work of a journey: loading the case, keeping a draft, noticing a submission
 * and following the status. Each job names the store values it depends on, or false when it has
 * nothing to do, and a start function that does the work. The jobs don't call each other but meet
 * in the store: the phase set by one decides which others apply. After a request they ask
 * isCurrent before writing, so that a late reply can't overwrite newer state.
 */
import { runSessionWork, type WorkItem } from '@/areas/account/work/workItem';
import { failureOf } from '@/base/failure';
import { countEvidence } from '@/contract/verification/rules';
import { isInForeground } from '@/platform/app/appState';
import { repeatInForeground } from '@/platform/app/repeatInForeground';
import { sessionToken } from '@/server/sessionToken';
import { useAppStore } from '@/store/appStore';
import { getCurrentHumanVerification, getHumanVerificationProgress } from '../requests/cases';
import { draftFor, saveHumanVerificationDraft } from './draft';
import { type Journey, type JourneyState, placeIn, readClaims, readCorrection } from './journey';

type JourneyJob = WorkItem<JourneyState, Journey>;

const checkInterval = 12_000;

/** Doesn't change when the session is renewed, so that the page isn't reloaded while somebody types. */
const signedInUser = () => Boolean(sessionToken()) && useAppStore.getState().user?.ovUserId;

/** Loads the case, and continues where the person stopped. */
async function openCase({ store }: Journey, isCurrent: () => boolean): Promise<void> {
  const { case: current } = await getCurrentHumanVerification();
  if (!current || !isCurrent()) return;
  const { progress } = await getHumanVerificationProgress(current.id);
  const draft = await draftFor(progress);
  if (!isCurrent()) return;
  // A draft, claims, a lock or a single accepted consent each mean that the person has begun, so
  // the welcome page is skipped.
  const isNew = !draft && !progress.claims && !progress.locked && !progress.acceptedConsents.length;
  // Later entries win. If the server places the person at the first consent but the draft says
  // question 2, the draft decides.
  store.setState({
    case: current,
    ...placeIn(progress),
    ...draft,
    ...(isNew && { phase: 'welcome' }),
  });
}

const load: JourneyJob = {
  inputs: () => [signedInUser()],
  start(journey, isCurrent) {
    const { store, tasks } = journey;
    // Fills in a page only if there is none, so a failed reload doesn't take the person away from
    // the current one.
    const showPage = () => store.setState(({ phase }) => ({ phase: phase ?? 'welcome' }));
    if (!signedInUser()) return showPage();
    openCase(journey, isCurrent)
      .catch((error) => {
        const { message } = failureOf(error, 'Unable to load verification status.');
        if (isCurrent()) tasks.tell(message);
      })
      .finally(() => {
        // Also needed after a success: without a case, openCase returns before it sets a page.
        if (isCurrent()) showPage();
      });
  },
};

const keepDraft: JourneyJob = {
  inputs: ({ areClaimsSaved, phase, consentIndex, claimIndex, claims }) =>
    phase !== null && !areClaimsSaved && [phase, consentIndex, claimIndex, claims],
  start({ store }) {
    const { case: current, phase, consentIndex, claimIndex, claims } = store.getState();
    // Leaves consent, claims and review, the phases a draft can have.
    if (!current || !phase || phase === 'welcome' || phase === 'saved' || phase === 'status')
      return;
    // Without a draft, the questions just start again.
    saveHumanVerificationDraft(current.id, { phase, consentIndex, claimIndex, claims }).catch(
      () => {},
    );
  },
};

/** Updates the status, and reopens the questions if the office asks for corrections. */
async function checkStatus({ store, tasks }: Journey, caseId: string, isCurrent: () => boolean) {
  const [{ progress }, { case: current }] = await Promise.all([
    getHumanVerificationProgress(caseId),
    getCurrentHumanVerification(),
  ]);
  if (!isCurrent()) return;
  // The temporary access comes from the other reply, and is used only if both replies are about
  // the same case.
  const pop = current?.id === progress.case.id ? current.pop : null;
  const { isReopened, ...correction } = readCorrection(progress);
  store.setState({ case: { ...progress.case, pop }, ...correction });
  // Removes the message of an earlier failed check.
  tasks.clear();
  // Stays on the status page while the case is locked or nothing is to be corrected.
  if (progress.locked || !correction.correctionSections.length) return;
  // Leaving the status phase also ends the checks. The claims are read again because review shows
  // them for editing.
  store.setState({
    ...(progress.claims && { claims: readClaims(progress) }),
    phase: isReopened ? 'review' : 'saved',
  });
}

/** The person comes back here from the documents, maybe after submitting them. */
const noticeSubmission: JourneyJob = {
  inputs: ({ phase, isSeen }) => phase === 'saved' && isSeen && [],
  start({ store }, isCurrent) {
    const caseId = store.getState().case?.id;
    if (!caseId) return;
    getHumanVerificationProgress(caseId).then(
      ({ progress }) => {
        if (!isCurrent()) return;
        store.setState({ evidenceCount: countEvidence(progress) });
        // A locked case has been submitted, and the new phase lets followStatus take over.
        if (progress.locked) store.setState({ phase: 'status' });
      },
      // The server refuses changes of a submitted case anyway.
      () => {},
    );
  },
};

const followStatus: JourneyJob = {
  // An increased refreshCount changes the list, which is how a check can be asked for at once.
  inputs: ({ phase, case: current, refreshCount }) =>
    phase === 'status' && current !== null && [current.id, refreshCount, signedInUser()],
  start(journey, isCurrent) {
    const caseId = journey.store.getState().case?.id;
    if (!caseId || !signedInUser()) return;
    // A reply may take longer than the 12 seconds between checks. The next one is then skipped,
    // not sent alongside.
    let isChecking = false;
    const check = () => {
      if (isChecking || !isInForeground()) return;
      isChecking = true;
      checkStatus(journey, caseId, isCurrent)
        .catch((error) => {
          const message = failureOf(error, 'Could not refresh your verification status.').message;
          if (isCurrent()) journey.tasks.tell(message);
        })
        .finally(() => {
          isChecking = false;
        });
    };
    // The first check doesn't wait for the interval.
    check();
    return repeatInForeground(check, checkInterval);
  },
};

/** Returns a function that stops all jobs. */
export const runJourney = (journey: Journey): (() => void) =>
  runSessionWork(journey, [load, keepDraft, noticeSubmission, followStatus]);
