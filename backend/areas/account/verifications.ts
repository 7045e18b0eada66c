import { randomInt } from 'node:crypto';

import { type Database, serviceRole } from '../../hosted/database';
import { Refusal } from '../area';

export type Purpose = 'sign_in' | 'number_change' | 'key_upgrade';

export interface Verification {
  id: string;
  purpose: Purpose;
  phone: string;
  target: string;
  userId: string | null;
  code: string;
  isAwaited: boolean;
  secondsAwaited: number;
  isConfirmed: boolean;
  isFailed: boolean;
  isProven: boolean;
  issuedKeyDigest: Uint8Array | null;
}

const secondsAwaited = `extract(epoch from awaited_until - now())::int as "secondsAwaited"`;

const columns = `id, purpose, phone, target, user_id as "userId", code,
  awaited_until > now() as "isAwaited", ${secondsAwaited},
  confirmed_at is not null as "isConfirmed", failed_at is not null as "isFailed",
  proven_at is not null as "isProven", issued_key_digest as "issuedKeyDigest"`;

/** Nothing can come of a verification any more: the phone goes back to where it asks for the number. */
export const mustVerifyAgain = (code: string, message: string) => new Refusal(410, code, message);

const expired = () =>
  mustVerifyAgain(
    'verification_expired',
    'This verification has expired. Verify your phone number again.',
  );

/** Of the twenty lines that can be called, how many one asker may take up for a number. */
const linesOfAsker = 7;

export async function startVerification(
  database: Database,
  purpose: Purpose,
  phone: string,
  /** The network address that the request came from, or a signed-in person. */
  asker: string,
  userId: string | null = null,
): Promise<Verification> {
  const [verification] = await database.as(serviceRole, async (transaction) => {
    // Two at once would get the same line, and a call would prove the wrong one.
    await transaction.query('select pg_advisory_xact_lock(hashtext(phone_key($1)))', [phone]);
    const { rows } = await transaction.query<Verification>(
      `with taken as (
         select target, asker from sign_in_verifications
         where phone_key(phone) = phone_key($2) and expires_at > now()
       )
       insert into sign_in_verifications (purpose, phone, user_id, target, asker)
       select $1, $2, $3, line, $4
       from (select '+2342015550' || generate_series(180, 199)) lines (line)
       where line not in (select target from taken)
         and (select count(*) from taken where asker = $4) < ${linesOfAsker}
       order by line limit 1 returning ${columns}`,
      [purpose, phone, userId, asker],
    );
    return rows;
  });
  if (!verification) {
    throw new Refusal(
      429,
      'too_many_verifications',
      'This number was verified too often. Wait a quarter of an hour and try again.',
    );
  }
  return verification;
}

/** For an account whose owner is known without a call, being signed in. */
export async function startProven(
  database: Database,
  userId: string,
  phone: string,
): Promise<Verification> {
  const verification = await startVerification(database, 'key_upgrade', phone, userId, userId);
  await database.query(
    `update sign_in_verifications
     set proven_at = now(), expires_at = now() + interval '1 hour' where id = $1`,
    [verification.id],
  );
  return verification;
}

export async function readVerification(database: Database, id: string): Promise<Verification> {
  const [verification] = await database.query<Verification>(
    `select ${columns} from sign_in_verifications where id::text = $1 and expires_at > now()`,
    [id],
  );
  if (!verification) throw expired();
  return verification;
}

/** A verification whose number is proven, and which is still valid. */
export async function requireProven(
  database: Database,
  id: string,
  purposes: Purpose[] = ['sign_in', 'key_upgrade'],
): Promise<Verification> {
  const verification = await readVerification(database, id);
  if (!purposes.includes(verification.purpose)) throw expired();
  if (!verification.isProven) {
    throw new Refusal(403, 'not_verified', 'Verify your phone number first.');
  }
  return verification;
}

type Challenge = Pick<Verification, 'target' | 'secondsAwaited'> & { challenge: string };

/** The code to send as a text message instead of calling. Asked again, it is the same. */
export async function startChallenge(database: Database, id: string): Promise<Challenge> {
  const letters = 'CDFHJKMNPRTVWXY34679';
  const fresh = Array.from({ length: 6 }, () => letters[randomInt(letters.length)]).join('');
  const [row] = await database.query<Challenge>(
    `update sign_in_verifications
     set challenge = coalesce(challenge, $2), awaited_until = now() + interval '5 minutes'
     where id::text = $1 and expires_at > now()
     returning challenge, target, ${secondsAwaited}`,
    [id, fresh],
  );
  if (!row) throw expired();
  return row;
}

const maxAttempts = 5;

/**
 * Proves the number with the code from the call. The same code may come again, if the phone missed
 * the answer.
 */
export async function proveWithCode(
  database: Database,
  id: string,
  code: string,
): Promise<Verification> {
  const known = await readVerification(database, id);
  if (!known.isConfirmed) {
    throw new Refusal(409, 'not_confirmed', 'Orvanta has not received your call yet.');
  }
  // Counted before comparing, or simultaneous guesses would get around the limit.
  const [counted] = await database.query<{ isRight: boolean }>(
    `update sign_in_verifications set attempts = attempts + 1
     where id = $1 and attempts < $2 returning code = $3 as "isRight"`,
    [known.id, maxAttempts, code],
  );
  if (!counted) {
    throw new Refusal(
      429,
      'too_many_codes',
      'Too many wrong codes. Go back and verify your phone number again.',
    );
  }
  if (!counted.isRight) {
    throw new Refusal(400, 'wrong_code', 'This code is not correct. Check it and try again.');
  }
  const [proven] = await database.query<Verification>(
    `update sign_in_verifications
     set attempts = 0, proven_at = coalesce(proven_at, now()),
       expires_at = case when proven_at is null then now() + interval '1 hour' else expires_at end
     where id = $1 returning ${columns}`,
    [known.id],
  );
  return proven ?? known;
}

/** Marks it as used. A phone that missed the answer may still repeat the request. */
export async function finishVerification(database: Database, { id }: Verification): Promise<void> {
  await database.query(
    `update sign_in_verifications set expires_at = least(expires_at, now() + interval '2 minutes')
     where id = $1`,
    [id],
  );
}
