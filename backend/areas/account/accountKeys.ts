import { randomBytes, randomInt, scrypt, timingSafeEqual } from 'node:crypto';
import { promisify } from 'node:util';

import type { Database } from '../../hosted/database';
import { Refusal } from '../area';

const derive = promisify<string, Uint8Array, number, Buffer>(scrypt);
const saltLength = 16;
const digestLength = 32;

const digitsOf = (key: string) => key.replace(/\D/g, '');

async function digestWith(salt: Uint8Array, key: string): Promise<Buffer> {
  return Buffer.concat([salt, await derive(digitsOf(key), salt, digestLength)]);
}

/**
 * Accepts keys with or without hyphens. Constant time, so that it doesn't tell how near a guess is.
 */
export async function matchesKey(key: string, digest: Uint8Array | null): Promise<boolean> {
  if (!digest) return false;
  return timingSafeEqual(await digestWith(digest.subarray(0, saltLength), key), digest);
}

/** A new account key (MAK): the text that people write down, and its digest to store. */
export async function createKey() {
  const group = () => String(randomInt(10_000)).padStart(4, '0');
  const mak = [group(), group(), group(), group()].join('-');
  const digest = await digestWith(randomBytes(saltLength), mak);
  return { mak, digest, makIssuanceToken: randomBytes(32).toString('hex') };
}

const maxAttempts = 5;

/** Refuses a wrong key, and after too many of them every key for a while. */
export async function requireKey(database: Database, userId: string, key: string): Promise<void> {
  // Counted before comparing, or simultaneous guesses would get around the limit.
  const [tried] = await database.query<{ digest: Uint8Array; mustRecover: boolean }>(
    `update sign_in_keys
     set attempts = case when tried_at < now() - interval '15 minutes' then 1 else attempts + 1 end,
       tried_at = now()
     where user_id = $1 and (attempts < $2 or tried_at < now() - interval '15 minutes')
     returning digest, must_recover as "mustRecover"`,
    [userId, maxAttempts],
  );
  if (!tried) {
    throw new Refusal(
      429,
      'too_many_keys',
      'Too many wrong attempts. Wait 15 minutes, or recover your MAK.',
    );
  }
  if (!(await matchesKey(key, tried.digest))) {
    throw new Refusal(403, 'wrong_key', 'This MAK is not correct. Check it and try again.');
  }
  if (tried.mustRecover) {
    throw new Refusal(403, 'must_recover', 'This account has to be recovered before you go on.');
  }
  await database.query(`update sign_in_keys set attempts = 0 where user_id = $1`, [userId]);
}

/** Requests about the account key name the version of its rules that the app knows. */
export function requireKeyProtocol({ makProtocolVersion }: { makProtocolVersion?: number }): void {
  if (makProtocolVersion !== 1) {
    throw new Refusal(400, 'old_protocol', 'Update Orvanta to go on.');
  }
}
