/*
 * Moves an account to another phone number in two stages. `requireNewNumber` checks the wanted
 * number before its verification starts, and the handler for `changeNumber` takes the proven
 * verification, asks for the account key and stores the number. Whether the number is free is
 * checked in both stages, since somebody else can take it in between.
 */
import { changeNumber } from '../../../contract/signIn';
import type { Database } from '../../hosted/database';
import type { Answer } from '../answer';
import { type Backend, Refusal } from '../area';
import { requireKey, requireKeyProtocol } from './accountKeys';
import { readSession } from './session';
import { finishVerification, requireProven } from './verifications';

const numberIsTaken = () =>
  new Refusal(409, 'number_taken', 'This phone number belongs to another account.');

/** Finds the account that moves to this number, unless the number is taken. */
export async function requireNewNumber(
  database: Database,
  authorization: string,
  phone: string,
): Promise<string> {
  const { userId } = await readSession(database, authorization);
  // The answer tells whether somebody has this number.
  await database
    .query(`select count_search('1 minute', $1)`, [userId])
    .catch((error: { code?: string; message: string }) => {
      // The database refuses too many searches with the code PT429, and its message reaches the
      // person. Other errors pass through unchanged.
      throw error.code === 'PT429' ? new Refusal(429, 'too_many', error.message) : error;
    });
  const [owner] = await database.query<{ id: string }>(
    'select id from ov_users where phone_key(phone) = phone_key($1)',
    [phone],
  );
  // Comes before the check for other owners, or people who enter their own number would read that
  // it belongs to another account.
  if (owner?.id === userId) {
    throw new Refusal(409, 'same_number', 'Enter a different phone number.');
  }
  if (owner) throw numberIsTaken();
  return userId;
}

/** Moves an account to another number, which is proven as for signing in. */
export function answerNumberChange(answer: Answer, { database }: Backend): void {
  answer(changeNumber, async (request, { me: userId }) => {
    requireKeyProtocol(request);
    const verification = await requireProven(database, request.verificationId, ['number_change']);
    // The verification carries the account that started it, so a number proven for one account
    // can't be moved to another.
    if (verification.userId !== userId) {
      throw new Refusal(403, 'not_yours', 'This verification belongs to another account.');
    }
    await requireKey(database, userId, request.mak);
    // Check and change are one statement. No returned row means that the number was taken since
    // the verification began.
    const [changed] = await database.query(
      `update ov_users set phone = $2, updated_at = now()
       where id = $1 and not exists (
         select from ov_users other where phone_key(other.phone) = phone_key($2) and other.id <> $1
       ) returning id`,
      [userId, verification.phone],
    );
    if (!changed) throw numberIsTaken();
    await finishVerification(database, verification);
    return { ok: true, phone: verification.phone };
  });
}
