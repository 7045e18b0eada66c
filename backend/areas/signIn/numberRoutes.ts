/*
 * Proves that someone holds a phone number, then signs them in or moves their account to that
 * number. A verification is started first, its state can be polled or a challenge started over
 * another channel, and its code is then checked. For a sign-in, the code either completes it or
 * leads on to the key step. For a number change, the code only marks the number as proven, and a
 * separate route that needs a session and the account key stores it.
 */
import type { Context, Hono } from 'hono';

import { readSession, requireSession } from '../accounts/session';
import { Refusal, type Services } from '../area';
import { requireKey } from './accountKeys';
import { findIdentity, journeyOf, signInReply } from './identities';
import { readAuthRequest, requireKeyProtocol } from './request';
import {
  finishVerification,
  proveWithCode,
  readVerification,
  requireProven,
  startChallenge,
  startVerification,
} from './verifications';

/**
 * Allows 8 to 15 digits after the plus sign, the first of them not zero.
 */
const internationalNumber = /^\+[1-9]\d{7,14}$/;

const numberIsTaken = () =>
  new Refusal(409, 'number_taken', 'This phone number belongs to another account.');

/** Proving a phone number: to sign in, or to move an account to another number. */
export function addNumberRoutes(router: Hono, { database }: Services): void {
  // Returns the id of the signed-in person who wants the number. Numbers are compared through
  // phone_key on both sides, so the database decides which spellings are equal. The caller's own
  // number gets a different refusal from one held by somebody else.
  async function ownerOfChange(context: Context, phone: string): Promise<string> {
    const { userId } = await readSession(database, context.req.header('authorization'));
    const [owner] = await database.query<{ id: string }>(
      'select id from ov_users where phone_key(phone) = phone_key($1)',
      [phone],
    );
    if (owner?.id === userId) {
      throw new Refusal(409, 'same_number', 'Enter a different phone number.');
    }
    if (owner) throw numberIsTaken();
    return userId;
  }

  router.post('/auth/start-call-verification', async (context) => {
    const request = await readAuthRequest(context);
    request.device();
    // Strips spaces, dots, brackets and hyphens before the check: "+49 (30) 123-4567" becomes
    // "+49301234567".
    const phone = request.text('phone').replace(/[\s().-]/g, '');
    if (!internationalNumber.test(phone)) {
      throw new Refusal(400, 'bad_number', 'This is not a valid phone number. Check it again.');
    }
    const isChange = request.text('purpose') === 'number_change';
    // The owner is looked up before the verification starts, so a refused change starts none. Any
    // purpose but number_change counts as a sign-in, which needs no session.
    const verification = isChange
      ? await startVerification(
          database,
          'number_change',
          phone,
          await ownerOfChange(context, phone),
        )
      : await startVerification(database, 'sign_in', phone);
    return context.json({
      ok: true,
      verificationId: verification.id,
      targetNumber: verification.target,
      countdownSeconds: 60,
      pollIntervalMs: 1000,
    });
  });

  router.post('/auth/check-call-verification', async (context) => {
    const { text } = await readAuthRequest(context);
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
    // Failure is tested first, so a failed verification is reported as such even if it is still
    // awaited.
    const status = isFailed ? 'failed' : isAwaited ? 'waiting' : 'expired';
    return context.json({ ok: true, verified: false, status });
  });

  // Both channels share one handler and differ only in their path.
  for (const method of ['rcs', 'sms']) {
    router.post(`/auth/start-${method}-verification`, async (context) => {
      const { text } = await readAuthRequest(context);
      const { challenge, target } = await startChallenge(database, text('verificationId'));
      return context.json({
        ok: true,
        challenge,
        targetNumber: target,
        countdownSeconds: 300,
      });
    });
  }

  router.post('/auth/verify-call-otp', async (context) => {
    const request = await readAuthRequest(context);
    const device = request.device();
    const { text } = request;
    const verification = await proveWithCode(database, text('verificationId'), text('otp'));
    const { id: verificationId, phone } = verification;
    // The verification is left unfinished here, because the completing route still has to find it
    // proven.
    if (verification.purpose === 'number_change') {
      requireKeyProtocol(request);
      return context.json({ ok: true, identityVerified: true, verificationId, phone });
    }
    const identity = await findIdentity(database, verification, device.deviceId);
    // Who never signed out on this phone has shown the key here before.
    if (identity?.hasKey && !identity.mustRecover && identity.isStillSignedIn) {
      // Reached only by an account with a key, no pending recovery and a live sign-in on this
      // device; all others, including unknown numbers, go on to the key step.
      await finishVerification(database, verification);
      return context.json(await signInReply(database, identity.id, device));
    }
    const makJourney = journeyOf(identity);
    return context.json({ ok: true, nextStep: 'mak', verificationId, phone, makJourney });
  });

  router.post('/auth/number-change/complete', requireSession(database), async (context) => {
    const request = await readAuthRequest(context);
    requireKeyProtocol(request);
    const { userId } = context.get('session');
    const verification = await requireProven(database, request.text('verificationId'), [
      'number_change',
    ]);
    // A proven number is not enough: the verification must have been started by the account that
    // now completes it.
    if (verification.userId !== userId) {
      throw new Refusal(403, 'not_yours', 'This verification belongs to another account.');
    }
    await requireKey(database, userId, request.text('mak'));
    // The number may have been taken since the verification began, so the update tests this again
    // itself and returns no row if another account has it.
    const [changed] = await database.query(
      `update ov_users set phone = $2, updated_at = now()
       where id = $1 and not exists (
         select from ov_users other where phone_key(other.phone) = phone_key($2) and other.id <> $1
       ) returning id`,
      [userId, verification.phone],
    );
    if (!changed) throw numberIsTaken();
    // Comes last, so that a refused key or a taken number doesn't use up the proof.
    await finishVerification(database, verification);
    return context.json({ ok: true, phone: verification.phone });
  });
}
