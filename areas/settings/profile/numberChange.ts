/*
 * Takes a person through moving the account to another number: enter it, call from it, confirm the
 * code, then give the key. Each step function reads the shared store, asks the auth service and
 * moves the step on only after a good reply, so a throw leaves the person where they were. They
 * are meant to go through runStep, which turns the throw into a failed task. The first and last
 * requests carry the session token, while those between go by the verification id.
 */
import { createStore, type StoreApi } from 'zustand/vanilla';

import {
  type AuthReply,
  askAuthService,
  describeKeyRequest,
} from '@/areas/account/signIn/authService';
import { isWholeKey } from '@/areas/account/signIn/keySteps';
import { getOrvantaDeviceContext } from '@/base/device/deviceIdentity';
import { textOf } from '@/base/fields';
import * as paths from '@/contract/signIn';
import { sessionToken } from '@/server/sessionToken';
import { useAppStore } from '@/store/appStore';
import { pageState } from '@/store/pageState';
import { createTasks, type Tasks } from '@/store/tasks';
import type { SettingsPage } from '../settingsPage';

interface Attempt {
  step: 'phone' | 'call' | 'otp' | 'mak';
  newNumber: string;
  /**
   * Comes with the reply to the first request and ties the later ones to it. Empty until then.
   */
  verificationId: string;
  /** The number to call from the new one. */
  targetNumber: string;
  typedCode: string;
  /** The code from the server, if it gives one. */
  receivedCode: string;
  typedKey: string;
}

interface NumberChangeState extends Attempt {
  isOpen: boolean;
}

export interface NumberChange {
  store: StoreApi<NumberChangeState>;
  tasks: Tasks;
}

/**
 * Spread into the store on each opening and closing, so no code or key outlives its attempt.
 */
const newAttempt: Attempt = {
  step: 'phone',
  newNumber: '',
  verificationId: '',
  targetNumber: '',
  typedCode: '',
  receivedCode: '',
  typedKey: '',
};

/** Moves the account to another phone number. */
export const numberChange = pageState(
  (): NumberChange => ({
    store: createStore<NumberChangeState>(() => ({ ...newAttempt, isOpen: false })),
    tasks: createTasks(),
  }),
);

export function openNumberChange({ store, tasks }: NumberChange): void {
  store.setState({ ...newAttempt, isOpen: true });
  tasks.clear();
}

/** Not during a request: it may be the one that changes the number. */
export function closeNumberChange({ store, tasks }: NumberChange): void {
  // While a task is busy the call has no effect, and the window stays open.
  if (!tasks.store.getState().busy.length) store.setState({ ...newAttempt, isOpen: false });
}

/** Whoever types tries again. */
export function typeInto({ store, tasks }: NumberChange, typed: Partial<Attempt>): void {
  store.setState(typed);
  tasks.clear();
}

/** If a step fails, everything typed stays. */
export const runStep = (
  change: NumberChange,
  step: (change: NumberChange) => Promise<void>,
): Promise<boolean> =>
  change.tasks.run({ failure: 'Phone-number change failed' }, () => step(change));

function requireToken(): string {
  const token = sessionToken();
  if (!token) throw new Error('Authenticated Orvanta session is required.');
  return token;
}

/**
 * Hands on the fields of a good reply. The server's own words go before the fallback.
 */
function requireOk({ isOk, error, fields }: AuthReply, failure: string) {
  if (!isOk) throw new Error(error || failure);
  return fields;
}

export async function startPhoneChangeVerification({ store }: NumberChange): Promise<void> {
  const phone = store.getState().newNumber.trim();
  // A plus, a first digit from 1 to 9 and 7 to 14 more, so 8 to 15 digits in all. The example in
  // the message has 13. Spaces are trimmed only at the ends: one inside the number is refused, as
  // is a leading 0 without the plus.
  if (!/^\+[1-9]\d{7,14}$/.test(phone)) {
    throw new Error(
      'Enter the new phone number in international format, for example +2348031234567.',
    );
  }
  if (phone === useAppStore.getState().user?.phone?.trim()) {
    throw new Error('Enter a different phone number.');
  }
  const request = { phone, purpose: 'number_change', ...(await getOrvantaDeviceContext()) };
  const reply = requireOk(
    await askAuthService(paths.startCallVerification, request, requireToken()),
    'Could not start new-number verification',
  );
  store.setState({
    step: 'call',
    verificationId: textOf(reply.verificationId),
    targetNumber: textOf(reply.targetNumber),
  });
}

export async function checkPhoneChangeVerification({ store }: NumberChange): Promise<void> {
  const { verificationId } = store.getState();
  if (!verificationId) throw new Error('Verification session is missing.');
  const reply = requireOk(
    await askAuthService(paths.checkCallVerification, { verificationId }),
    'Could not check verification',
  );
  // Both signs are needed. Until then the step stays at the call, and the person can check again.
  if (!reply.otpRequired || reply.status !== 'otp_ready') {
    throw new Error('Orvanta Gateway has not confirmed the call yet.');
  }
  const receivedCode = textOf(reply.otpCode);
  // Spreading an empty text adds nothing, so without a code from the server the field keeps what
  // was typed.
  store.setState({ step: 'otp', receivedCode, ...(receivedCode && { typedCode: receivedCode }) });
}

export async function verifyPhoneChangeOtp({ store }: NumberChange): Promise<void> {
  const { verificationId, typedCode: otp } = store.getState();
  // Only the length is checked here. Whether the code is right is for the server to say.
  if (!verificationId || otp.length < 4) throw new Error('Enter the verification OTP.');
  const failure = 'New phone number verification failed';
  const request = { verificationId, otp, ...(await describeKeyRequest()) };
  const reply = requireOk(await askAuthService(paths.verifyCode, request), failure);
  // A reply without an error isn't enough: the identity must be confirmed expressly.
  if (reply.identityVerified !== true) throw new Error(failure);
  store.setState({ step: 'mak' });
}

/** The key is sent once and kept nowhere. */
export const completePhoneChange =
  (page: SettingsPage) =>
  async ({ store }: NumberChange) => {
    // Token and user id are taken before the first wait, so both belong to the person who began.
    const token = requireToken();
    const { verificationId, typedKey, newNumber } = store.getState();
    if (!isWholeKey(typedKey)) throw new Error('Enter your 16-digit MAK.');
    const userId = useAppStore.getState().user?.ovUserId;
    // Only the digits are sent, whatever separates the groups as typed.
    const mak = typedKey.replace(/\D/g, '');
    const request = { verificationId, mak, ...(await describeKeyRequest()) };
    const reply = requireOk(
      await askAuthService(paths.changeNumber, request, token),
      'Phone-number change failed',
    );
    const { user, updateUser } = useAppStore.getState();
    // Somebody else may have signed in during the request, and their profile must not get this
    // number. If the reply names none, the typed one is used.
    if (user?.ovUserId === userId) updateUser({ phone: textOf(reply.phone) || newNumber });
    // Wipes the key and the codes along with closing. closeNumberChange wouldn't do it while this
    // step still counts as busy.
    store.setState({ ...newAttempt, isOpen: false });
    page.showMsg('Phone number changed ✓');
  };
