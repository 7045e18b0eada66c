import type { StoreApi } from 'zustand/vanilla';

import { useAppStore } from '@/store/appStore';
import { withDeadline } from '../async';
import { textOf } from './authService';
import { evaluateMak } from './keySteps';
import { fetchCode, pollCallVerification } from './numberSteps';
import { readSavedSignIn, savedFields, saveSignIn } from './savedSignIn';
import { gotoPhase, type SignIn } from './signIn';

type Stop = () => void;

/** Runs a job for the values that it depends on, and anew for each change of them. */
function follow<State>(
  store: StoreApi<State>,
  inputsOf: (state: State) => unknown[],
  start: (state: State) => Stop | void,
): Stop {
  let inputs: unknown[] = [];
  let stop: Stop | void;
  const look = (state: State) => {
    const next = inputsOf(state);
    if (next.length === inputs.length && next.every((value, i) => Object.is(value, inputs[i]))) {
      return;
    }
    inputs = next;
    stop?.();
    stop = start(state);
  };
  look(store.getState());
  const unsubscribe = store.subscribe(look);
  return () => {
    unsubscribe();
    stop?.();
  };
}

const slowestCheck = 15_000;

/** Goes on where an earlier run of the app stopped, and only then begins to save. */
async function restore({ store, watch }: SignIn): Promise<void> {
  const isCurrent = watch();
  const saved = await readSavedSignIn();
  if (isCurrent() && !store.getState().isReady) store.setState({ ...saved, isReady: true });
}

/** An older account got its key at the start of the app: only this screen may show it. */
const followUpgrade = (signIn: SignIn) =>
  follow(
    useAppStore,
    ({ legacyMakUpgrade }) => [legacyMakUpgrade],
    ({ legacyMakUpgrade: upgrade }) => {
      if (!upgrade) return;
      signIn.abandon();
      gotoPhase(signIn, 'mak_issued', {
        isReady: true,
        verificationId: textOf(upgrade.verificationId),
        issuedKey: textOf(upgrade.mak),
        issuanceToken: textOf(upgrade.makIssuanceToken),
        issuedJourney: 'existing_user_mak_setup',
        issuedProfile: null,
      });
    },
  );

const saveChanges = ({ store }: SignIn) =>
  follow(
    store,
    (state) => [state.isReady, state.step, ...Object.values(savedFields(state))],
    (state) => {
      if (state.isReady) saveSignIn(state);
    },
  );

const watchForCall = (signIn: SignIn) =>
  follow(
    signIn.store,
    (state) => [state.step, state.verificationId, state.checkInterval, state.challenge],
    ({ step, checkInterval }) => {
      if (step !== 'call') return;
      let isChecking = false;
      const timer = setInterval(
        () => {
          signIn.store.setState(({ countdown }) => ({ countdown: Math.max(0, countdown - 1) }));
          if (isChecking) return;
          isChecking = true;
          withDeadline(pollCallVerification(signIn, false), slowestCheck, 'No answer')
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
  );

/** What a step asks the services as it opens. */
const askForStep = (signIn: SignIn) =>
  follow(
    signIn.store,
    (state) => [state.step],
    ({ step, otp }) => {
      if (step === 'mak') void evaluateMak(signIn);
      if (step === 'otp' && !otp) void fetchCode(signIn);
    },
  );

/** Runs for as long as the sign-in screen shows. */
export function runSignIn(signIn: SignIn): Stop {
  const stops = [followUpgrade, saveChanges, watchForCall, askForStep].map((job) => job(signIn));
  void restore(signIn);
  return () => {
    for (const stop of stops) stop();
    signIn.abandon();
  };
}
