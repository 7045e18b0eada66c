/*
 * Answers the two requests by which a person with a proven phone number replaces a lost key. Both
 * share one row per person and phone in sign_in_recoveries, which moves from in_review or approved
 * to issued and then done. Starting hands out a new key but stores its digest in that row alone,
 * so the old key keeps working until the completion copies the digest to sign_in_keys.
 */
import type { RequestOf } from '../../../contract/api';
import { completeKeyRecovery, startKeyRecovery } from '../../../contract/signIn';
import type { Database } from '../../hosted/database';
import type { Answer } from '../answer';
import { type Backend, Refusal } from '../area';
import { createKey, matchesKey, requireKeyProtocol } from './accountKeys';
import { deviceOf } from './device';
import { findIdentity, type Identity } from './identities';
import { mustVerifyAgain, requireProven } from './verifications';

interface Recovery {
  id: string;
  status: 'in_review' | 'approved' | 'issued' | 'done';
}

/** Replaces a lost key: at once on a phone of its owner, otherwise after a review. */
export function answerRecovery(answer: Answer, { database }: Backend): void {
  async function readIdentity(request: RequestOf<typeof startKeyRecovery>): Promise<Identity> {
    requireKeyProtocol(request);
    const verification = await requireProven(database, request.verificationId);
    const identity = await findIdentity(database, verification, deviceOf(request).deviceId);
    if (!identity) {
      throw new Refusal(404, 'no_account', 'This phone number has no Orvanta account yet.');
    }
    return identity;
  }

  answer(startKeyRecovery, async (request) => {
    const identity = await readIdentity(request);
    // What comes back is in_review, approved or issued, because openRecovery overwrites a finished
    // row's status.
    const { id, status } = await openRecovery(database, identity, deviceOf(request).deviceId);
    if (status === 'in_review') {
      const next = 'manual_review';
      return { ok: true, recoveryId: id, recoveryPath: next, nextStep: next };
    }
    // A start on an issued row makes another key and overwrites both hashes. The answer to the
    // earlier start can then no longer be completed.
    const { mak, digest, makIssuanceToken } = await createKey();
    await database.query(
      `update sign_in_recoveries
       set status = 'issued', key_digest = $2, issuance_hash = token_hash($3) where id = $1`,
      [id, digest, makIssuanceToken],
    );
    return { ok: true, recoveryId: id, mak, makIssuanceToken };
  });

  answer(completeKeyRecovery, async (request) => {
    const identity = await readIdentity(request);
    // The id is compared as text, so a malformed one finds no row instead of failing in a cast.
    // Finished rows count too, for a phone that missed the answer and asks again.
    const [recovery] = await database.query<Recovery & { keyDigest: Uint8Array }>(
      `select id, status, key_digest as "keyDigest" from sign_in_recoveries
       where id::text = $1 and user_id = $2 and device_id = $3 and issuance_hash = token_hash($4)
         and status in ('issued', 'done')`,
      [request.recoveryId, identity.id, deviceOf(request).deviceId, request.makIssuanceToken],
    );
    if (!recovery || !(await matchesKey(request.mak, recovery.keyDigest))) {
      throw mustVerifyAgain(
        'old_recovery',
        'This MAK was replaced by a newer one. Verify your phone number again.',
      );
    }
    // Only once: a repeated request must not bring back a key that was replaced since.
    await database.query(
      `with finished as (
         update sign_in_recoveries set status = 'done' where id = $1 and status = 'issued'
         returning user_id, key_digest
       )
       insert into sign_in_keys (user_id, digest) select user_id, key_digest from finished
       on conflict (user_id) do update
       set digest = excluded.digest, attempts = 0, must_recover = false, created_at = now()`,
      [recovery.id],
    );
    // A repeat also gets here: its row is already done, so finished is empty and the insert
    // changes nothing.
    return { ok: true };
  });
}

async function openRecovery(
  database: Database,
  { id, isKnownDevice }: Identity,
  deviceId: string,
): Promise<Recovery> {
  // A status of approved or issued survives another start, so an unknown phone keeps the office's
  // approval. Other rows begin anew: a done row becomes approved on a known phone and in_review on
  // an unknown one.
  const [recovery] = await database.query<Recovery>(
    `insert into sign_in_recoveries as recovery (user_id, device_id, status)
     values ($1, $2, $3)
     on conflict (user_id, device_id) do update
     set status = case when recovery.status in ('approved', 'issued') then recovery.status
       else excluded.status end
     returning id, status`,
    [id, deviceId, isKnownDevice ? 'approved' : 'in_review'],
  );
  if (!recovery) throw new Error('The recovery could not be stored.');
  return recovery;
}
