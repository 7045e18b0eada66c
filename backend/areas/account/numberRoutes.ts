import type { Hono } from 'hono';

import { type Backend, Refusal } from '../area';
import { readRequest } from '../request';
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

const internationalNumber = /^\+[1-9]\d{7,14}$/;

/** Proves phone numbers, for signing in or for changing an account's number. */
export function addNumberRoutes(router: Hono, { database }: Backend): void {
  router.post('/auth/start-call-verification', async (context) => {
    const request = await readRequest(context);
    deviceOf(request);
    const phone = request.text('phone').replace(/[\s().-]/g, '');
    if (!internationalNumber.test(phone)) {
      throw new Refusal(400, 'bad_number', 'This is not a valid phone number. Check it again.');
    }
    const isChange = request.text('purpose') === 'number_change';
    const verification = isChange
      ? await startVerification(
          database,
          'number_change',
          phone,
          await requireNewNumber(database, context, phone),
        )
      : await startVerification(database, 'sign_in', phone);
    return context.json({
      ok: true,
      verificationId: verification.id,
      targetNumber: verification.target,
      countdownSeconds: verification.secondsAwaited,
      pollIntervalMs: 1000,
    });
  });

  router.post('/auth/check-call-verification', async (context) => {
    const { text } = await readRequest(context);
    const verification = await readVerification(database, text('verificationId'));
    const { purpose, code, isAwaited, isConfirmed, isFailed } = verification;
    if (isConfirmed) {
      return context.json({
        ok: true,
        verified: true,
        status: 'otp_ready',
        otpCode: code,
        otpRequired: purpose === 'number_change',
      });
    }
    const status = isFailed ? 'failed' : isAwaited ? 'waiting' : 'expired';
    return context.json({ ok: true, verified: false, status });
  });

  for (const method of ['rcs', 'sms']) {
    router.post(`/auth/start-${method}-verification`, async (context) => {
      const { text } = await readRequest(context);
      const started = await startChallenge(database, text('verificationId'));
      return context.json({
        ok: true,
        challenge: started.challenge,
        targetNumber: started.target,
        countdownSeconds: started.secondsAwaited,
      });
    });
  }

  router.post('/auth/verify-call-otp', async (context) => {
    const request = await readRequest(context);
    const device = deviceOf(request);
    const { text } = request;
    const verification = await proveWithCode(database, text('verificationId'), text('otp'));
    const { id: verificationId, phone } = verification;
    if (verification.purpose === 'number_change') {
      requireKeyProtocol(request);
      return context.json({ ok: true, identityVerified: true, verificationId, phone });
    }
    const identity = await findIdentity(database, verification, device.deviceId);
    // People who never signed out on this phone have entered the key here before.
    if (identity?.hasKey && !identity.mustRecover && identity.isStillSignedIn) {
      await finishVerification(database, verification);
      return context.json(await signInReply(database, identity.id, device, 'phone_code'));
    }
    const makJourney = journeyOf(identity);
    return context.json({ ok: true, nextStep: 'mak', verificationId, phone, makJourney });
  });
}
