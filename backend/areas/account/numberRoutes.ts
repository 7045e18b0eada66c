/*
 * Runs the verification of a phone number from the first request to a proven code. The app starts
 * a call verification and polls it until it is confirmed, failed or expired, or starts a text
 * challenge for the same verification. The code then proves the number. For a number change the
 * answer ends there; for signing in it either opens a session or names the journey that leads on
 * to the account key.
 */
import * as paths from '../../../contract/signIn';
import type { Answer } from '../answer';
import { type Backend, Refusal } from '../area';
import { requireKeyProtocol } from './accountKeys';
import { deviceOf } from './device';
import { findIdentity, journeyOf, signInReply } from './identities';
import { requireNewNumber } from './numberChangeRoutes';
import {
  finishVerification,
  proveWithCode,
  readVerification,
  startChallenge,
  startVerification,
} from './verifications';

/**
 * A plus sign and 8 to 15 digits, the first of them not zero.
 */
const internationalNumber = /^\+[1-9]\d{7,14}$/;
/** Whoever leaves out a digit would wait in vain for their own call to count. */
const badNigerianMobile = /^\+234(?:70|80|81|90|91)(?!\d{8}$)/;

/** Proves phone numbers, for signing in or for changing an account's number. */
export function answerNumbers(answer: Answer, { database }: Backend): void {
  answer(paths.startCallVerification, async (request, { header, address }) => {
    // Called only for its refusal of requests without a device id.
    deviceOf(request);
    // Drops spaces, brackets, dots and hyphens: "+234 (803) 123-4567" becomes "+2348031234567".
    const phone = request.phone.replace(/[\s().-]/g, '');
    if (!internationalNumber.test(phone)) {
      throw new Refusal(400, 'bad_number', 'This is not a valid phone number. Check it again.');
    }
    // After +234 and a prefix such as 80, exactly eight digits must follow: "+2348031234567"
    // passes, "+234803123456" is refused.
    if (badNigerianMobile.test(phone)) {
      const rule = 'A Nigerian mobile number has 11 digits, such as 0803 123 4567. Check it again.';
      throw new Refusal(400, 'bad_number', rule);
    }
    // `requireNewNumber` is awaited as an argument, so a taken number is refused before any
    // verification starts.
    const isChange = request.purpose === 'number_change';
    const verification = isChange
      ? await startVerification(
          database,
          'number_change',
          phone,
          address,
          await requireNewNumber(database, header('authorization'), phone),
        )
      : await startVerification(database, 'sign_in', phone, address);
    return {
      ok: true,
      verificationId: verification.id,
      targetNumber: verification.target,
      countdownSeconds: verification.secondsAwaited,
      pollIntervalMs: 1000,
    };
  });

  answer(paths.checkCallVerification, async ({ verificationId }) => {
    const verification = await readVerification(database, verificationId);
    const { purpose, code, isAwaited, isConfirmed, isFailed } = verification;
    if (isConfirmed) {
      return {
        ok: true,
        verified: true,
        status: 'otp_ready',
        otpCode: code,
        otpRequired: purpose === 'number_change',
      };
    }
    // Failure wins over waiting, and what is neither failed nor awaited has expired.
    const status = isFailed ? 'failed' : isAwaited ? 'waiting' : 'expired';
    return { ok: true, verified: false, status };
  });

  for (const path of Object.values(paths.startTextVerification)) {
    answer(path, async ({ verificationId }) => {
      const started = await startChallenge(database, verificationId);
      return {
        ok: true,
        challenge: started.challenge,
        targetNumber: started.target,
        countdownSeconds: started.secondsAwaited,
      };
    });
  }

  answer(paths.verifyCode, async (request) => {
    const device = deviceOf(request);
    const verification = await proveWithCode(database, request.verificationId, request.otp);
    const { id: verificationId, phone } = verification;
    // Left unfinished, because `changeNumber` still needs this verification together with the
    // account key.
    if (verification.purpose === 'number_change') {
      requireKeyProtocol(request);
      return { ok: true, identityVerified: true, verificationId, phone };
    }
    const identity = await findIdentity(database, verification, device.deviceId);
    // People who never signed out on this phone have entered the key here before.
    if (identity?.hasKey && !identity.mustRecover && identity.isStillSignedIn) {
      await finishVerification(database, verification);
      return signInReply(database, identity.id, device, 'phone_code');
    }
    // The verification stays open for the key routes, which take its id. Someone with a key whose
    // last session here was ended gets 'welcome_back', for example, and enters the key again.
    const makJourney = journeyOf(identity);
    return { ok: true, nextStep: 'mak', verificationId, phone, makJourney };
  });
}
