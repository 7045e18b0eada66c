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
import { sessionToken } from '@/server/headers';
import { useAppStore } from '@/store/appStore';
import { pageState } from '@/store/pageState';
import type { SettingsPage } from '../settingsPage';

interface Attempt {
  step: 'phone' | 'call' | 'otp' | 'mak';
  newNumber: string;
  verificationId: string;
  /** The number to call from the new one. */
  targetNumber: string;
  typedCode: string;
  /** The code from the server, if it gives one. */
  receivedCode: string;
  typedKey: string;
  error: string;
}

interface NumberChangeState extends Attempt {
  isOpen: boolean;
  isBusy: boolean;
}

export type NumberChange = StoreApi<NumberChangeState>;

const newAttempt: Attempt = {
  step: 'phone',
  newNumber: '',
  verificationId: '',
  targetNumber: '',
  typedCode: '',
  receivedCode: '',
  typedKey: '',
  error: '',
};

/** Moves the account to another phone number. */
export const numberChange = pageState(
  (): NumberChange =>
    createStore<NumberChangeState>(() => ({ ...newAttempt, isOpen: false, isBusy: false })),
);

export const openNumberChange = (change: NumberChange): void =>
  change.setState({ ...newAttempt, isOpen: true });

/** Not during a request: it may be the one that changes the number. */
export function closeNumberChange(change: NumberChange): void {
  if (!change.getState().isBusy) change.setState({ ...newAttempt, isOpen: false });
}

/** Runs a step. If it fails, its error shows and everything typed stays. */
export async function runPhoneChangeAction(
  change: NumberChange,
  step: (change: NumberChange) => Promise<void>,
): Promise<void> {
  if (change.getState().isBusy) return;
  change.setState({ isBusy: true, error: '' });
  try {
    await step(change);
  } catch (error) {
    const message = error instanceof Error && error.message;
    change.setState({ error: message || 'Phone-number change failed' });
  } finally {
    change.setState({ isBusy: false });
  }
}

function requireToken(): string {
  const token = sessionToken();
  if (!token) throw new Error('Authenticated Orvanta session is required.');
  return token;
}

function requireOk({ isOk, error, fields }: AuthReply, failure: string) {
  if (!isOk) throw new Error(error || failure);
  return fields;
}

export async function startPhoneChangeVerification(change: NumberChange): Promise<void> {
  const phone = change.getState().newNumber.trim();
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
  change.setState({
    step: 'call',
    verificationId: textOf(reply.verificationId),
    targetNumber: textOf(reply.targetNumber),
  });
}

export async function checkPhoneChangeVerification(change: NumberChange): Promise<void> {
  const { verificationId } = change.getState();
  if (!verificationId) throw new Error('Verification session is missing.');
  const reply = requireOk(
    await askAuthService(paths.checkCallVerification, { verificationId }),
    'Could not check verification',
  );
  if (!reply.otpRequired || reply.status !== 'otp_ready') {
    throw new Error('Orvanta Gateway has not confirmed the call yet.');
  }
  const receivedCode = textOf(reply.otpCode);
  change.setState({ step: 'otp', receivedCode, ...(receivedCode && { typedCode: receivedCode }) });
}

export async function verifyPhoneChangeOtp(change: NumberChange): Promise<void> {
  const { verificationId, typedCode: otp } = change.getState();
  if (!verificationId || otp.length < 4) throw new Error('Enter the verification OTP.');
  const failure = 'New phone number verification failed';
  const request = { verificationId, otp, ...(await describeKeyRequest()) };
  const reply = requireOk(await askAuthService(paths.verifyCode, request), failure);
  if (reply.identityVerified !== true) throw new Error(failure);
  change.setState({ step: 'mak' });
}

/** The key is sent once and kept nowhere. */
export const completePhoneChange = (page: SettingsPage) => async (change: NumberChange) => {
  const token = requireToken();
  const { verificationId, typedKey, newNumber } = change.getState();
  if (!isWholeKey(typedKey)) throw new Error('Enter your 16-digit MAK.');
  const userId = useAppStore.getState().user?.ovUserId;
  const mak = typedKey.replace(/\D/g, '');
  const request = { verificationId, mak, ...(await describeKeyRequest()) };
  const reply = requireOk(
    await askAuthService(paths.changeNumber, request, token),
    'Phone-number change failed',
  );
  const { user, updateUser } = useAppStore.getState();
  if (user?.ovUserId === userId) updateUser({ phone: textOf(reply.phone) || newNumber });
  change.setState({ ...newAttempt, isOpen: false });
  page.showMsg('Phone number changed ✓');
};
