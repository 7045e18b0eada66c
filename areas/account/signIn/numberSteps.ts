import { getOrvantaDeviceContext } from '@/base/device/deviceIdentity';
import { textOf } from '@/base/fields';
import { askAuthService, failureOf, requireAuthReply } from './authService';
import { internationalNumber } from './countries';
import { gotoPhase, type SignIn, type SignInState, showMessage, whileBusy } from './signIn';

const methodNames = { call: 'call', rcs: 'RCS', sms: 'SMS' } as const;

/** Shown when the person checks and nothing has arrived yet. */
const waitingTexts: Record<SignInState['method'], { expired: string; other: string }> = {
  call: {
    expired:
      'Still waiting for Gateway confirmation. If you have called, keep this screen open while Orvanta confirms it.',
    other:
      'Call not confirmed yet. Make sure you called the registration number using the number you entered.',
  },
  rcs: {
    expired:
      'Still waiting for Gateway confirmation. If you have sent the RCS message, keep this screen open while Orvanta confirms it.',
    other:
      'RCS not confirmed yet. Make sure you sent the displayed code from the phone number you entered.',
  },
  sms: {
    expired:
      'Still waiting for Gateway confirmation. If you have sent the SMS, keep this screen open while Orvanta confirms it.',
    other:
      'SMS not confirmed yet. Make sure you sent the displayed code from the phone number you entered.',
  },
};

export async function handleSend(signIn: SignIn): Promise<void> {
  const { country, phone } = signIn.store.getState();
  if (!phone.trim()) return showMessage(signIn, 'Enter your phone number');
  if (signIn.store.getState().busy.main) return;
  signIn.abandon();
  const fallback = 'Failed to start registration verification';
  await whileBusy(signIn, 'main', fallback, async (isCurrent) => {
    const verificationPhone = internationalNumber(country, phone);
    const reply = await requireAuthReply(
      '/auth/start-call-verification',
      { phone: verificationPhone, ...(await getOrvantaDeviceContext()) },
      'Could not start registration verification',
    );
    if (!isCurrent()) return;
    gotoPhase(signIn, 'call', {
      verificationId: textOf(reply.verificationId),
      targetNumber: textOf(reply.targetNumber),
      verificationPhone,
      method: 'call',
      challenge: '',
      countdown: Number(reply.countdownSeconds) || 60,
      checkInterval: Number(reply.pollIntervalMs) || 1000,
      otp: '',
    });
  });
}

/** Asks whether the call or text has arrived. Errors show only after a manual check. */
export async function pollCallVerification(signIn: SignIn, isManual: boolean): Promise<void> {
  const { verificationId } = signIn.store.getState();
  if (!isManual) return verificationId ? check(signIn, signIn.watch(), false) : undefined;
  if (!verificationId) {
    return showMessage(signIn, 'Verification session is not ready yet. Go back and try again.');
  }
  await whileBusy(signIn, 'check', '', (isCurrent) => check(signIn, isCurrent, true));
}

async function check(signIn: SignIn, isCurrent: () => boolean, isManual: boolean): Promise<void> {
  const { verificationId } = signIn.store.getState();
  const reply = await askAuthService('/auth/check-call-verification', { verificationId }).catch(
    (error: unknown) => {
      console.warn('[CallVerificationPoll]', error);
      if (isManual) throw new Error('Network check failed. Please try again.');
      return null;
    },
  );
  // The person may have left this step meanwhile.
  const { step, method } = signIn.store.getState();
  if (!reply || !isCurrent() || step !== 'call') return;
  const { status, verified, otpCode } = reply.fields;
  if (reply.isOk && (verified === true || status === 'otp_ready')) {
    const receivedOtp = textOf(otpCode);
    gotoPhase(signIn, 'otp', { otp: receivedOtp, receivedOtp, message: '' });
  } else if (isManual) {
    const texts = waitingTexts[method];
    throw reply.isOk
      ? new Error(texts[status === 'expired' ? 'expired' : 'other'])
      : failureOf(reply, `Could not check the ${methodNames[method]} yet. Try again.`);
  }
}

/** After a restart the code is gone from the phone, but the server still has it for a while. */
export const fetchCode = (signIn: SignIn): Promise<void> =>
  whileBusy(signIn, 'check', '', async (isCurrent) => {
    const { verificationId } = signIn.store.getState();
    const reply = await requireAuthReply('/auth/check-call-verification', { verificationId }, '');
    const { step, otp } = signIn.store.getState();
    if (!isCurrent() || step !== 'otp' || otp) return;
    const receivedOtp = textOf(reply.otpCode);
    signIn.store.setState({ otp: receivedOtp, receivedOtp });
  });

/** Replaces the call with a text message. */
async function startTextVerification(signIn: SignIn, method: 'rcs' | 'sms'): Promise<void> {
  const { verificationId } = signIn.store.getState();
  const name = methodNames[method];
  if (!verificationId) {
    return showMessage(signIn, 'Verification session is not ready. Go back and try again.');
  }
  await whileBusy(signIn, method, `Failed to start ${name} verification`, async (isCurrent) => {
    const failure = `Could not start ${name} verification`;
    const path = `/auth/start-${method}-verification`;
    const reply = await requireAuthReply(path, { verificationId }, failure);
    const challenge = textOf(reply.challenge);
    if (!challenge) throw new Error(failure);
    if (!isCurrent()) return;
    signIn.store.setState(({ targetNumber }) => ({
      method,
      challenge,
      targetNumber: textOf(reply.targetNumber) || targetNumber,
      countdown: Number(reply.countdownSeconds) || 300,
    }));
  });
}

export const startRcsVerification = (signIn: SignIn) => startTextVerification(signIn, 'rcs');
export const startSmsVerification = (signIn: SignIn) => startTextVerification(signIn, 'sms');

export function changeNumber(signIn: SignIn): void {
  signIn.abandon();
  gotoPhase(signIn, 'phone', {
    message: '',
    verificationId: '',
    targetNumber: '',
    verificationPhone: '',
    method: 'call',
    challenge: '',
  });
}
