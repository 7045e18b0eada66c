/*
 * Takes a typed phone number to the step where the code is entered. handleSend starts a
 * verification by call and stores its id, startRcsVerification and startSmsVerification can switch
 * that same verification to a text, and pollCallVerification asks whether the call or text has
 * arrived. All of them work on the one verificationId in the store. Requests can outlive the
 * number they were made for, so answers are dropped when their attempt was given up or the step
 * has changed.
 */
import { getOrvantaDeviceContext } from '@/base/device/deviceIdentity';
import { textOf } from '@/base/fields';
import * as paths from '@/contract/signIn';
import { askAuthService, failureOf, requireAuthReply, VerificationNeeded } from './authService';
import { type Country, internationalNumber, readTypedNumber } from './countries';
import { goBack, gotoPhase, runTask, type SignIn, type SignInState, showMessage } from './signIn';

/**
 * Written as they appear in the middle of a sentence.
 */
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

/** A request for an earlier number is given up: its answer would lead on with that one. */
export function enterNumber(signIn: SignIn, text: string, selected: Country): void {
  signIn.abandon();
  signIn.store.setState({ ...readTypedNumber(text, selected), message: '' });
}

export async function handleSend(signIn: SignIn): Promise<void> {
  const { country, phone, verificationPhone: earlierPhone } = signIn.store.getState();
  if (!phone.trim()) return showMessage(signIn, 'Enter your phone number');
  // Has to come before abandon(): a second tap would otherwise give up the request that is still
  // on its way.
  if (signIn.tasks.store.getState().busy.includes('main')) return;
  // Ends whatever still runs for an earlier verification, such as a check whose answer would
  // belong to the old id.
  signIn.abandon();
  const fallback = 'Failed to start registration verification';
  await runTask(signIn, 'main', fallback, async (isCurrent) => {
    const verificationPhone = internationalNumber(country, phone);
    const reply = await requireAuthReply(
      paths.startCallVerification,
      { phone: verificationPhone, ...(await getOrvantaDeviceContext()) },
      'Could not start registration verification',
    );
    if (!isCurrent()) return;
    // Missing, zero or unreadable times fall back to 60 seconds and 1000 ms, as Number() gives 0
    // or NaN for them; a poll interval of 200 stays 200. An issued key survives sending the same
    // number again, but is dropped for a different one, since it belongs to the earlier number.
    gotoPhase(signIn, 'call', {
      verificationId: textOf(reply.verificationId),
      targetNumber: textOf(reply.targetNumber),
      verificationPhone,
      method: 'call',
      challenge: '',
      countdown: Number(reply.countdownSeconds) || 60,
      checkInterval: Number(reply.pollIntervalMs) || 1000,
      otp: '',
      ...(verificationPhone !== earlierPhone && { issuedKey: '', replacesKey: false }),
    });
  });
}

/** Asks whether the call or text has arrived. Without a manual check, most errors don't show. */
export async function pollCallVerification(signIn: SignIn, isManual: boolean): Promise<void> {
  const { verificationId } = signIn.store.getState();
  if (isManual && !verificationId) {
    return showMessage(signIn, 'Verification session is not ready yet. Go back and try again.');
  }
  if (isManual) return runTask(signIn, 'check', '', (isCurrent) => check(signIn, isCurrent));
  // The automatic check has nobody to tell, so without a verification it just does nothing.
  if (!verificationId) return;
  const isCurrent = signIn.watch();
  await check(signIn, isCurrent).catch((error: Error) => {
    // Only a verification that is over leads back to the phone step. Other errors, "not confirmed
    // yet" among them, are dropped, as a later check can still succeed. isCurrent() is asked
    // again, so that an old failure can't throw a newer attempt back.
    const isOver = error instanceof VerificationNeeded && isCurrent();
    if (isOver) goBack(signIn, 'phone', { message: error.message });
  });
}

/**
 * Succeeds only by opening the code step. Everything else is thrown, even plain waiting, because a
 * manual check shows that text to the person.
 */
async function check(signIn: SignIn, isCurrent: () => boolean): Promise<void> {
  const { verificationId } = signIn.store.getState();
  const reply = await askAuthService(paths.checkCallVerification, { verificationId }).catch(
    (error: unknown) => {
      console.warn('[CallVerificationPoll]', error);
      throw new Error('Network check failed. Please try again.');
    },
  );
  // The person may have left this step meanwhile.
  const { step, method } = signIn.store.getState();
  // Comes before the look at isOk, so that a late error is dropped just like a late success.
  if (!isCurrent() || step !== 'call') return;
  if (!reply.isOk) {
    throw failureOf(reply, `Could not check the ${methodNames[method]} yet. Try again.`);
  }
  const { status, verified, otpCode } = reply.fields;
  // Either sign is enough: verified is true, or the status says that the code is ready.
  if (verified !== true && status !== 'otp_ready') {
    // The status "expired" in a successful answer doesn't end anything here: it merely picks the
    // text that asks the person to keep waiting.
    throw new Error(waitingTexts[method][status === 'expired' ? 'expired' : 'other']);
  }
  const receivedOtp = textOf(otpCode);
  gotoPhase(signIn, 'otp', { otp: receivedOtp, receivedOtp, message: '' });
}

/** After a restart the code is gone from the phone, but the server still has it for a while. */
export const fetchCode = (signIn: SignIn): Promise<void> =>
  runTask(signIn, 'check', '', async (isCurrent) => {
    const { verificationId } = signIn.store.getState();
    const reply = await requireAuthReply(paths.checkCallVerification, { verificationId }, '');
    const { step, otp } = signIn.store.getState();
    // A code that was typed while the request ran is kept, and outside the code step the answer is
    // of no use.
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
  await runTask(signIn, method, `Failed to start ${name} verification`, async (isCurrent) => {
    const failure = `Could not start ${name} verification`;
    const path = paths.startTextVerification[method];
    const reply = await requireAuthReply(path, { verificationId }, failure);
    const challenge = textOf(reply.challenge);
    // The challenge is what the person has to send, so an answer without one counts as a failure
    // although the request succeeded.
    if (!challenge) throw new Error(failure);
    if (!isCurrent()) return;
    // The step stays "call" and the id stays the same, so checking simply goes on. The number from
    // the call is kept if the answer names none, and the countdown starts anew, with 300 seconds
    // if none are given.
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

/**
 * Forgets the verification but keeps the typed number for correcting. As verificationPhone becomes
 * empty, the next handleSend sees a different number even if it is the same, and drops an issued
 * key as well.
 */
export const changeNumber = (signIn: SignIn): void =>
  goBack(signIn, 'phone', {
    verificationId: '',
    targetNumber: '',
    verificationPhone: '',
    method: 'call',
    challenge: '',
  });
