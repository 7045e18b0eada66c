/*
 * Does the sign-in screen's work in the background: restoring and saving its state, polling for a
 * call, choosing the key's journey and fetching missing codes. Each job lists the values it
 * depends on, and `runSessionWork` restarts it when one changes in the sign-in's own store or in
 * the app's. Jobs talk to each other only through that state. `runSignIn` starts the restore last,
 * and its returned function ends both the jobs and the requests under way.
 */
import { withDeadline } from '@/base/async';
import { textOf } from '@/base/fields';
import { repeatInForeground } from '@/platform/app/repeatInForeground';
import { useAppStore } from '@/store/appStore';
import { runSessionWork, type WorkItem } from '../work/workItem';
import { upgradeJourney } from './journeys';
import { evaluateMak, recoverKey } from './keySteps';
import { fetchCode, pollCallVerification } from './numberSteps';
import { readSavedSignIn, savedFields, saveSignIn } from './savedSignIn';
import { gotoPhase, type SignIn, type SignInState } from './signIn';

type SignInJob = WorkItem<SignInState, SignIn>;

const checkTimeout = 15_000;

/** Restores the saved state. Saving begins only after that. */
async function restore({ store, watch }: SignIn): Promise<void> {
  const isCurrent = watch();
  const saved = await readSavedSignIn();
  // If an upgraded key was shown before this began, `isCurrent()` is still true. Then `isReady`
  // alone keeps the saved state from replacing that key.
  if (isCurrent() && !store.getState().isReady) store.setState({ ...saved, isReady: true });
}

/** Shows the key that an older account got when the app started. */
const showUpgrade: SignInJob = {
  inputs: () => [useAppStore.getState().legacyMakUpgrade],
  start(signIn) {
    const upgrade = useAppStore.getState().legacyMakUpgrade;
    if (!upgrade) return;
    signIn.abandon();
    gotoPhase(signIn, 'mak_issued', {
      isReady: true,
      verificationId: textOf(upgrade.verificationId),
      issuedKey: textOf(upgrade.mak),
      issuanceToken: textOf(upgrade.makIssuanceToken),
      issuedJourney: upgradeJourney,
      issuedProfile: null,
    });
  },
};

const saveChanges: SignInJob = {
  inputs: (now) => [now.isReady, now.step, ...Object.values(savedFields(now))],
  start({ store }) {
    const now = store.getState();
    // Until the restore is done, the store holds the blanks of a new state, which would overwrite
    // what was saved.
    if (now.isReady) saveSignIn(now);
  },
};

const watchForCall: SignInJob = {
  // `countdown` must stay out of this list: each tick changes it, which would restart the timer
  // each time.
  inputs: (now) => [now.step, now.verificationId, now.checkInterval, now.challenge],
  start(signIn) {
    const { step, checkInterval } = signIn.store.getState();
    if (step !== 'call') return;
    let isChecking = false;
    const timer = setInterval(
      () => {
        signIn.store.setState(({ countdown }) => ({ countdown: Math.max(0, countdown - 1) }));
        // A slow check makes later ticks skip theirs while the countdown goes on. The deadline of
        // 15 seconds ends a check that hangs, so that polling resumes.
        if (isChecking) return;
        isChecking = true;
        withDeadline(pollCallVerification(signIn, false), checkTimeout, 'No answer')
          // The next check follows anyway.
          .catch(() => {})
          .finally(() => {
            isChecking = false;
          });
      },
      Math.max(500, checkInterval),
    );
    return () => clearInterval(timer);
  },
};

const chooseJourney: SignInJob = {
  inputs: (now) => [now.step],
  start(signIn) {
    if (signIn.store.getState().step === 'mak') void evaluateMak(signIn);
  },
};

const reviewInterval = 10_000;

/** The office may have approved the new key meanwhile. */
const watchReview: SignInJob = {
  // The empty list never changes, so this starts once on entering the step and runs until `false`
  // stops it.
  inputs: (now) => now.step === 'mak_recovery_manual' && [],
  start: (signIn) => repeatInForeground(() => void recoverKey(signIn), reviewInterval),
};

/** Also when the network comes back. */
const fetchMissingCode: SignInJob = {
  // `otp` is read below but isn't listed, so typing or clearing the code doesn't ask for another.
  inputs: (now) => [now.step, useAppStore.getState().networkAvailable],
  start(signIn) {
    const { step, otp } = signIn.store.getState();
    const { networkAvailable } = useAppStore.getState();
    if (step === 'otp' && !otp && networkAvailable) void fetchCode(signIn);
  },
};

/** Call the returned function when the screen closes. */
export function runSignIn(signIn: SignIn): () => void {
  const jobs = [
    showUpgrade,
    saveChanges,
    watchForCall,
    chooseJourney,
    watchReview,
    fetchMissingCode,
  ];
  const stop = runSessionWork(signIn, jobs);
  void restore(signIn);
  return () => {
    stop();
    signIn.abandon();
  };
}
