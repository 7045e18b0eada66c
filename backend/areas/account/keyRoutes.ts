/*
 * Leads a proven phone number to a session by way of the account key. Each request names a
 * verification, which is checked as proven and then matched to an account, if there is one. The
 * app first asks which journey applies, then may have a key issued, and finally completes with
 * that key or with the one it already had. An issued key stays on the verification until
 * completion moves its digest to the account. Only then is the verification finished and a session
 * opened.
 */
import type { RequestOf } from '../../../contract/api';
import * as paths from '../../../contract/signIn';
import type { Database } from '../../hosted/database';
import type { Answer } from '../answer';
import { type Backend, Refusal } from '../area';
import { fieldsOf, textOf } from '../fields';
import { createKey, matchesKey, requireKey, requireKeyProtocol } from './accountKeys';
import { deviceOf } from './device';
import { findIdentity, journeyOf, register, signInReply } from './identities';
import {
  finishVerification,
  mustVerifyAgain,
  requireProven,
  type Verification,
} from './verifications';

/**
 * A new key for a proven number. It becomes valid when the person confirms it; asking again gives
 * another.
 */
export async function issueKey(database: Database, { id }: Verification) {
  const { mak, digest, makIssuanceToken } = await createKey();
  // Overwrites both columns together, so an earlier key and its token stop matching as soon as
  // another is issued.
  await database.query(
    `update sign_in_verifications set issued_key_digest = $2, issuance_hash = token_hash($3)
     where id = $1`,
    [id, digest, makIssuanceToken],
  );
  // The key's text exists only in this answer; the database gets its digest and the token's hash.
  return { verificationId: id, mak, makIssuanceToken };
}

const hasAccount = () =>
  mustVerifyAgain(
    'has_account',
    'This phone number already has an Orvanta account. Verify it again and sign in with your MAK.',
  );

/** Makes the issued key valid. A new person's account is created only now. */
async function acceptIssuedKey(
  database: Database,
  verification: Verification,
  identityId: string | undefined,
  { mak, makIssuanceToken, profileData }: RequestOf<typeof paths.completeKey>,
): Promise<string> {
  const { id, phone, issuedKeyDigest } = verification;
  const [issued] = await database.query(
    `select from sign_in_verifications where id = $1 and issuance_hash = token_hash($2)`,
    [id, makIssuanceToken],
  );
  // Token and key must both belong to the latest issue. An app that still shows the first of two
  // issued keys ends here.
  if (!issued || !issuedKeyDigest || !(await matchesKey(mak, issuedKeyDigest))) {
    throw mustVerifyAgain(
      'old_key',
      'This MAK was replaced by a newer one. Verify your phone number again.',
    );
  }
  // An account that already has a key keeps it: the conflict leaves the old digest in place, and
  // the lookup by digest below then finds nobody.
  if (identityId) {
    await database.query(
      'insert into sign_in_keys (user_id, digest) values ($1, $2) on conflict do nothing',
      [identityId, issuedKeyDigest],
    );
  } else {
    await register(database, phone, profileData, issuedKeyDigest);
  }
  // After a lost answer, or two requests at once, the account already has this key.
  const [owner] = await database.query<{ id: string }>(
    'select user_id as id from sign_in_keys where digest = $1',
    [issuedKeyDigest],
  );
  // The digest begins with a random salt, so a match means this very issue and not merely the same
  // digits. No match means that another key or another registration came first.
  if (!owner) throw hasAccount();
  return owner.id;
}

/** Signing in with the account key (MAK), once the number is proven. */
export function answerKeys(answer: Answer, { database }: Backend): void {
  answer(paths.evaluateKey, async (request) => {
    requireKeyProtocol(request);
    const verification = await requireProven(database, request.verificationId);
    const identity = await findIdentity(database, verification, deviceOf(request).deviceId);
    return { ok: true, journey: journeyOf(identity) };
  });

  answer(paths.issueKey, async (request) => {
    requireKeyProtocol(request);
    const verification = await requireProven(database, request.verificationId);
    const identity = await findIdentity(database, verification, deviceOf(request).deviceId);
    if (identity?.hasKey) throw hasAccount();
    const journey = journeyOf(identity);
    // The app sends back the journey it was told. If it expects 'new_registration' but the number
    // has got an account without a key since, the journey is now 'existing_user_mak_setup' and the
    // app has to start over.
    if (request.journey !== journey) {
      throw mustVerifyAgain(
        'other_journey',
        'This account has changed. Verify your phone number again.',
      );
    }
    const profile = fieldsOf(request.profileData);
    // Only a new person needs names, because the account will be created from them.
    if (!identity && !(textOf(profile.firstName) && textOf(profile.lastName))) {
      throw new Refusal(400, 'no_name', 'Enter your first and last name.');
    }
    return { ok: true, journey, ...(await issueKey(database, verification)) };
  });

  answer(paths.completeKey, async (request) => {
    requireKeyProtocol(request);
    const device = deviceOf(request);
    const verification = await requireProven(database, request.verificationId);
    const identity = await findIdentity(database, verification, device.deviceId);
    // With a token the key was just issued and is stored first; without one the account must exist
    // already.
    const userId = request.makIssuanceToken
      ? await acceptIssuedKey(database, verification, identity?.id, request)
      : identity?.id;
    if (!userId) {
      throw new Refusal(404, 'no_account', 'This phone number has no Orvanta account yet.');
    }
    // Checks a fresh key too, so that the limit on attempts and `must_recover` hold on both ways.
    // It throws before the verification is finished.
    await requireKey(database, userId, request.mak);
    await finishVerification(database, verification);
    return signInReply(database, userId, device, 'access_key');
  });
}
