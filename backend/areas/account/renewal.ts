/*
 * Lets a phone extend its stay by signing with its own key instead of signing in again. Enrolment
 * binds a public key to a session and returns a renewal token. A renewal checks the signature, the
 * session's state, the time and the nonce in that order, then swaps both the session and the token
 * in one step. The new tokens are derived rather than drawn at random, so a phone that missed the
 * answer can repeat its request and receive the same ones.
 */
import { createHash, createHmac, randomBytes, randomUUID, verify } from 'node:crypto';

import type { RequestOf } from '../../../contract/api';
import {
  type enrollPhoneKey,
  enrolmentLabel,
  renewalLabel,
  type renewPhoneSession,
} from '../../../contract/sessionRenewal';
import { type Database, serviceRole } from '../../hosted/database';
import { Refusal } from '../area';
import { isoTime, lockPerson, refuse, type Session } from './session';

/**
 * In milliseconds, like Date.now(). With a period of 7 days, a session of 30 days becomes due for
 * renewal after day 23.
 */
const day = 24 * 60 * 60 * 1000;
/** Sessions last 30 days. */
const renewalPeriod = 7 * day;
/**
 * Applies in both directions: a clock 299,999 ms ahead or behind passes, one that is 300,000 ms
 * off doesn't.
 */
const clockTolerance = 5 * 60 * 1000;

/** Keys work only for a known phone's newest session. */
const mayEnroll = 'device_id is not null and not is_replaced';

const refuseRenewal = () =>
  new Refusal(403, 'RENEWAL_REFUSED', 'This phone cannot renew the session. Sign in again.');

/**
 * Returns silently if the signature fits and throws otherwise. The phone must sign the same parts
 * in the same order, joined by colons. The signature is the two raw numbers side by side
 * (ieee-p1363), not a DER structure.
 */
function requireSignature(publicKey: string, signature: string, parts: unknown[]): void {
  const key = Buffer.from(publicKey, 'base64');
  const options = { key, format: 'der', type: 'spki', dsaEncoding: 'ieee-p1363' } as const;
  try {
    const text = Buffer.from(parts.join(':'));
    if (verify('sha256', text, options, Buffer.from(signature, 'base64'))) return;
  } catch {
    // An unreadable key can't have signed anything.
  }
  throw refuseRenewal();
}

/** Whether the session of the request can be renewed, and when. */
export async function describeRenewal(database: Database, { id, expiresAt }: Session) {
  const bindable = await database.query(`select from ov_sessions where id = $1 and ${mayEnroll}`, [
    id,
  ]);
  // For an expired session the difference is negative, so it counts as due as well.
  return {
    renewalDue: Date.parse(expiresAt) - Date.now() < renewalPeriod,
    renewalEnabled: bindable.length > 0,
  };
}

/** Binds the session of a phone to the phone's key. */
export async function enrollKey(
  database: Database,
  session: Session,
  { publicKey, nonce, signature }: RequestOf<typeof enrollPhoneKey>,
) {
  // The label and the session's id are part of the signed text, so a signature made for a renewal
  // or for another session doesn't fit here.
  requireSignature(publicKey, signature, [enrolmentLabel, session.id, nonce]);

  const renewalToken = randomBytes(32).toString('hex');
  // The same key comes again if the phone missed the answer.
  const [key] = await database.query<{ id: string }>(
    `insert into ov_renewal_keys (session_id, public_key, token_hash)
     select id, $2, token_hash($3) from ov_sessions where id = $1 and ${mayEnroll}
     on conflict (session_id) do update set token_hash = excluded.token_hash
     where ov_renewal_keys.public_key = excluded.public_key
     returning id`,
    [session.id, publicKey, renewalToken],
  );
  // No row comes back if the session may not enroll, or if it is already bound to a different
  // public key.
  if (!key) throw refuseRenewal();
  return { credentialId: key.id, renewalToken };
}

interface StoredKey {
  userId: string;
  publicKey: string;
  answerSecret: Uint8Array;
  isEnded: boolean;
  isDeviceRevoked: boolean;
}

/** Gives a phone its next session, even after the old one has expired. */
export async function renewSession(
  database: Database,
  request: RequestOf<typeof renewPhoneSession>,
) {
  const { credentialId, renewalToken, requestId, nonce, signature, timestamp } = request;

  // The key's session_id moves along with each renewal, so this join finds the newest session. Its
  // expiry isn't read, as an expired one may still be renewed.
  const [key] = await database.query<StoredKey>(
    `select user_id as "userId", public_key as "publicKey", answer_secret as "answerSecret",
       ended_at is not null as "isEnded", revoked_at is not null as "isDeviceRevoked"
     from ov_renewal_keys key
     join ov_sessions session on session.id = key.session_id
     left join ov_devices device using (user_id, device_id)
     where key.id = $1`,
    [credentialId],
  );
  if (!key) throw refuseRenewal();
  const tokenHash = createHash('sha256').update(renewalToken).digest('hex');
  // Comes before the checks of revocation and end, so that these reasons are told just to a phone
  // that holds the key. The signed text contains the token's hash, not the token.
  requireSignature(key.publicKey, signature, [
    renewalLabel,
    credentialId,
    tokenHash,
    requestId,
    nonce,
    timestamp,
  ]);
  if (key.isDeviceRevoked) throw refuse('deviceRevoked');
  if (key.isEnded) throw refuse('ended');
  const isOnTime = Math.abs(Date.now() - timestamp) < clockTolerance;
  // The time is tested first, so a request that is too old or too early doesn't take up a place
  // among the stored nonces.
  if (!isOnTime || !(await useNonce(database, credentialId, nonce))) throw refuseRenewal();

  // The same request id and token give the same result each time, while the purpose keeps the two
  // tokens different. A repeated attempt therefore needs the old request id but a new nonce.
  const secretFor = (purpose: string) =>
    createHmac('sha256', key.answerSecret)
      .update([purpose, requestId, renewalToken].join(':'))
      .digest('hex');
  const answer = { credentialId, renewalToken: secretFor('renewal'), ast: secretFor('session') };
  await replaceSession(database, key.userId, {
    ...answer,
    presentedToken: renewalToken,
    requestId,
  });
  // Finds the session whether it was created by this request or by an earlier attempt.
  const [session] = await database.query<{ expiresAt: string }>(
    `select ${isoTime('expires_at')} as "expiresAt"
     from ov_renewal_keys key join ov_sessions session on session.id = key.session_id
     where key.id = $1 and answered_request = $2 and answered_token_hash = token_hash($3)`,
    [credentialId, requestId, renewalToken],
  );
  // Nothing is found if the presented token was already used by a different request, or if the
  // session ended before it could be replaced.
  if (!session) throw refuseRenewal();
  return { ...answer, expiresAt: session.expiresAt };
}

/** Requests are valid for minutes, in which no phone renews its session so often. */
const noncesKept = 20;

/** False for a replayed request. */
async function useNonce(database: Database, credentialId: string, nonce: string) {
  // Testing and storing happen in one update, so of two simultaneous requests with the same nonce
  // just one gets a row back. The slice keeps the newest 19 nonces, which makes 20 with the new
  // one.
  const used = await database.query(
    `update ov_renewal_keys
     set used_nonces = array_prepend($2, used_nonces[:${noncesKept - 1}])
     where id = $1 and $2 <> all (used_nonces)
     returning id`,
    [credentialId, nonce],
  );
  return used.length > 0;
}

interface Replacement {
  credentialId: string;
  presentedToken: string;
  requestId: string;
  renewalToken: string;
  ast: string;
}

/** Does nothing if the token was used before, or the session has ended at this moment. */
async function replaceSession(
  database: Database,
  userId: string,
  { credentialId, presentedToken, requestId, renewalToken, ast }: Replacement,
): Promise<void> {
  // The lock is a query of its own, so the next one sees what a simultaneous sign-in or sign-out
  // has done. If old is empty, neither the update nor the insert has any effect. Otherwise the
  // replaced session stays usable for at most two minutes: one with five days left is cut to two
  // minutes, and one that expired yesterday stays expired.
  await database.as(serviceRole, async ({ query }) => {
    await query(lockPerson, [userId]);
    await query(
      `with old as (
       update ov_renewal_keys key
       set session_id = $1, token_hash = token_hash($2),
         answered_request = $3, answered_token_hash = key.token_hash
       from ov_sessions session
       where key.id = $4 and key.token_hash = token_hash($5) and session.id = key.session_id
         and session.ended_at is null
       returning session.id, session.user_id, session.device_id
     ), replaced as (
       update ov_sessions session
       set is_replaced = true, expires_at = least(expires_at, now() + interval '2 minutes')
       from old where session.id = old.id
     )
     insert into ov_sessions (id, token_hash, user_id, device_id, auth_method)
     select $1, token_hash($6), user_id, device_id, 'device_key' from old`,
      [randomUUID(), renewalToken, requestId, credentialId, presentedToken, ast],
    );
  });
}
