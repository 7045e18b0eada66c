import { createStore, type StoreApi } from 'zustand/vanilla';

import { latestOnly } from '@/base/async';
import { useAppStore } from '@/store/appStore';
import { createTasks, type Tasks } from '@/store/tasks';
import { VerificationNeeded } from './authService';
import { type Country, countries } from './countries';

export const signInSteps = [
  'landing',
  'phone',
  'call',
  'otp',
  'profile',
  'mak',
  'mak_entry',
  'mak_issued',
  'mak_recovery_issued',
  'mak_recovery_manual',
] as const;

export type SignInStep = (typeof signInSteps)[number];

/** A new person's data, as the server expects it. */
export interface ProfileData {
  verificationId: string;
  firstName: string;
  middleName: string;
  lastName: string;
  name: string;
  nameLower: string;
  phone: string;
  referralCode: string;
  referredBy: string;
  status: string;
  verified: boolean;
}

/** Requests that have a button of their own, which shows a spinner meanwhile. */
export type Work = 'main' | 'check' | 'rcs' | 'sms' | 'key';

export interface SignInState {
  /** The saved state has been restored. */
  isReady: boolean;
  step: SignInStep;
  country: Country;
  /** As typed, without the country. */
  phone: string;
  firstName: string;
  middleName: string;
  lastName: string;
  /** The inviter's code. */
  referralCode: string;

  verificationId: string;
  /** The person's number as it was sent to the server. */
  verificationPhone: string;
  /** The number to call. */
  targetNumber: string;
  method: 'call' | 'rcs' | 'sms';
  /** The code to send there instead of calling. */
  challenge: string;
  countdown: number;
  checkInterval: number;
  otp: string;
  /** The code that the server returned after the call. */
  receivedOtp: string;

  journey: string;
  typedKey: string;
  issuedKey: string;
  issuanceToken: string;
  /** Another key was shown before, which no longer counts. */
  replacesKey: boolean;
  issuedJourney: string;
  issuedProfile: ProfileData | null;
  recoveryId: string;

  message: string;
  keyError: string;
  copyNotice: string;
}

const newState = (): SignInState => ({
  isReady: false,
  step: useAppStore.getState().user ? 'phone' : 'landing',
  country: countries[0],
  phone: '',
  firstName: '',
  middleName: '',
  lastName: '',
  referralCode: '',
  verificationId: '',
  verificationPhone: '',
  targetNumber: '',
  method: 'call',
  challenge: '',
  countdown: 60,
  checkInterval: 1000,
  otp: '',
  receivedOtp: '',
  journey: '',
  typedKey: '',
  issuedKey: '',
  issuanceToken: '',
  replacesKey: false,
  issuedJourney: '',
  issuedProfile: null,
  recoveryId: '',
  message: '',
  keyError: '',
  copyNotice: '',
});

export interface SignIn {
  store: StoreApi<SignInState>;
  /** The requests of the buttons, by `Work`. */
  tasks: Tasks;
  /** Makes all running requests outdated. */
  abandon: () => void;
  /** Returns a function that is false once `abandon` was called. */
  watch: () => () => boolean;
}

/** The state of the sign-in screen. */
export function createSignIn(): SignIn {
  const store = createStore(newState);
  const tasks = createTasks();
  const begin = latestOnly();
  let isCurrent = begin();
  return {
    store,
    tasks,
    abandon() {
      isCurrent = begin();
      tasks.close();
    },
    watch: () => isCurrent,
  };
}

export function gotoPhase(
  { store }: SignIn,
  step: SignInStep,
  extra: Partial<SignInState> = {},
): void {
  store.setState({ ...extra, step });
}

/** Leaves a step. What it has asked for no longer matters. */
export function goBack(signIn: SignIn, step: SignInStep, extra: Partial<SignInState> = {}): void {
  signIn.abandon();
  gotoPhase(signIn, step, { message: '', keyError: '', ...extra });
}

export const showMessage = ({ store }: SignIn, message: string): void =>
  store.setState({ message });

const errorLine = (work: Work) => (work === 'key' ? 'keyError' : 'message');

/** Runs a button's request. The button shows a spinner, and an error shows beside it. */
export async function runTask(
  signIn: SignIn,
  work: Work,
  failure: string,
  run: (isCurrent: () => boolean) => Promise<void>,
): Promise<void> {
  const { store, tasks } = signIn;
  const isCurrent = signIn.watch();
  const onFailure = (message: string) => {
    if (isCurrent()) store.setState({ [errorLine(work)]: message });
  };
  await tasks.run({ key: work, failure, onFailure }, async () => {
    store.setState({ [errorLine(work)]: '' });
    try {
      await run(isCurrent);
    } catch (error) {
      if (!(error instanceof VerificationNeeded)) throw error;
      if (isCurrent()) goBack(signIn, 'phone', { message: error.message || failure });
    }
  });
}
