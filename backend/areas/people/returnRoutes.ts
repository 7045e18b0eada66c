/*
 * Finds the new account of somebody whom the caller knew under an old id, and lets the caller ask
 * for a new connection. Both routes leave it to `returned_user_id` to decide who has returned,
 * from the caller, the old id and the phone number. The first only reads; the second stores a
 * contact request.
 */
import type { PublicIdentity } from '../../../contract/contactRequests';
import { requestResync, returnedStatus } from '../../../contract/relationships';
import type { Answer } from '../answer';
import { type Backend, Refusal } from '../area';

interface Returned {
  currentUser: PublicIdentity;
  currentRelationshipId: string;
  isConnected: boolean;
}

/** For people who deleted their account and registered again with the same number. */
export function answerReturns(answer: Answer, { database }: Backend): void {
  answer(returnedStatus, async ({ historicalUserId, phone }, { me }) => {
    // Without a relationship the state is null, and `is not distinct from` then gives false where
    // `=` would give null.
    const [returned] = await database.query<Returned>(
      `select public_identity(person) as "currentUser", newest.id as "currentRelationshipId",
         newest.state is not distinct from 'active' as "isConnected"
       from ov_users person, newest_relationship($1, person.id) newest
       where person.id = returned_user_id($1, $2, $3)`,
      [me, historicalUserId, phone],
    );
    if (!returned) return { status: 'unresolved' };
    // `isConnected` only chooses the status and doesn't go into the answer.
    const { isConnected, ...identity } = returned;
    const status = isConnected ? 'already_reconnected' : 'returned_unlinked';
    return { status, ...identity };
  });

  answer(requestResync, async ({ historicalUserId, currentUserId, phone, note = '' }, { me }) => {
    // The row is inserted only if the current id from the phone is also the one that
    // `returned_user_id` finds. Otherwise the select is empty, nothing is stored and `sender` is
    // undefined.
    const [sender] = await database
      .query(
        `insert into ov_contact_requests (from_uid, to_uid, note, request_type, historical_user_id)
         select $1, person.id, $5, 'resync_request', $2
         from ov_users person
         where person.id = $3 and person.id = returned_user_id($1, $2, $4)
         returning from_uid`,
        [me, historicalUserId, currentUserId, phone, note],
      )
      .catch(refuseForPeople);
    if (!sender) throw new Refusal(404, 'not_returned', 'This person is not back on Orvanta.');
  });
}

/** The table's triggers raise messages that people can read. */
function refuseForPeople(error: { code?: string; message: string }): never {
  // In Postgres, 42501 stands for a missing privilege and 23505 for a broken unique constraint.
  // Other errors are passed on unchanged, so their messages don't become refusals.
  if (error.code === '42501') throw new Refusal(403, 'not_allowed', error.message);
  if (error.code === '23505') throw new Refusal(409, 'not_needed', error.message);
  throw error;
}
