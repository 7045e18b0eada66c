/*
 * A request goes from pending to accepted, declined or cancelled by updates that carry their own
 * condition, so the database decides whether the step is still allowed. An update that finds no
 * row becomes a 409. Expiry is not written by these steps but worked out from expires_at whenever
 * a row is read.
 */
import type { BcgCardRequest } from '../../../contract/cards/records';
import { isoTime } from '../account/session';
import { Refusal } from '../area';
import type { Database } from './cardStore';
import { findPublished, requireContact } from './grants';

const request = `id, requester_id as "requesterId", recipient_id as "recipientId",
  case when status = 'pending' and expires_at <= now() then 'expired' else status end as status,
  ${isoTime('expires_at')} as "expiresAt"`;

/**
 * The strict comparison matches the one in the select list above: a request whose expires_at is
 * exactly now() is expired there and not open here.
 */
const isOpen = `status = 'pending' and expires_at > now()`;

/** The newest first. */
export const listRequests = (database: Database, me: string, role: string) =>
  database.query<BcgCardRequest>(
    `select ${request} from bcg_card_requests
     where ${role === 'outgoing' ? 'requester_id' : 'recipient_id'} = $1
     order by created_at desc limit 100`,
    [me],
  );

/** Asking again while a request is open changes nothing, and tells the owner nothing. */
export async function createRequest(
  database: Database,
  me: string,
  recipient: string,
): Promise<BcgCardRequest> {
  await requireContact(database, me, recipient);
  // The insert runs only if no open request was found, so the union holds either the old row or
  // the new one. The new row has to come from "returning", because a select on the table in the
  // same statement would not see it yet.
  const [found] = await database.query<BcgCardRequest>(
    `with open as (
       select * from bcg_card_requests where requester_id = $1 and recipient_id = $2 and ${isOpen}
     ), created as (
       insert into bcg_card_requests (requester_id, recipient_id)
       select $1, $2 where not exists (select from open) returning *
     )
     select ${request} from (select * from open union all select * from created) requests limit 1`,
    [me, recipient],
  );
  if (!found) throw new Error('The request could not be stored.');
  return found;
}

/**
 * An unknown id and somebody else's request get this answer too, since they also match no row.
 */
const closed = () =>
  new Refusal(409, 'request_closed', 'This request was answered, cancelled or has expired.');

/** Shares the card and closes the request, or does neither. The same answer again changes nothing. */
export async function acceptRequest(database: Database, me: string, id: string, cardId: string) {
  // Accepted requests are let through so that a repeated answer is recognised. If the request was
  // accepted with another card, isShared is false and the update below, which wants an open
  // request, ends in the 409.
  const [asked] = await database.query<{ requester: string; isShared: boolean }>(
    `select requester_id as requester, status = 'accepted' and exists (
       select from bcg_card_grants where card_id = $3 and grantee_id = requester_id
     ) as "isShared"
     from bcg_card_requests
     where id = $1 and recipient_id = $2 and (status = 'accepted' or ${isOpen})`,
    [id, me, cardId],
  );
  if (!asked) throw closed();
  if (asked.isShared) return;
  await requireContact(database, me, asked.requester);
  await findPublished(database, me, cardId);
  // The request may have been closed since it was read, so isOpen is tested again here. If it was,
  // the insert has nothing to select and returns no row. The conflict branch updates instead of
  // doing nothing, because "do nothing" would return no row for a card that was already shared and
  // look like a closed request.
  const accepted = await database.query(
    `with accepted as (
       update bcg_card_requests set status = 'accepted'
       where id = $1 and ${isOpen} returning requester_id
     )
     insert into bcg_card_grants (card_id, grantee_id) select $2, requester_id from accepted
     on conflict (card_id, grantee_id) do update set granted_at = excluded.granted_at
     returning card_id`,
    [id, cardId],
  );
  if (!accepted.length) throw closed();
}

/** Declining is for the one who was asked, cancelling for the one who asks. Either may say it again. */
export async function closeRequest(
  database: Database,
  me: string,
  id: string,
  status: 'declined' | 'cancelled',
) {
  const person = status === 'declined' ? 'recipient_id' : 'requester_id';
  // A row that already has the wanted status matches again, which makes repeating harmless. A
  // declined request cannot become cancelled, as it is neither open nor of that status.
  const ended = await database.query(
    `update bcg_card_requests set status = $3
     where id = $1 and ${person} = $2 and (status = $3 or ${isOpen}) returning id`,
    [id, me, status],
  );
  if (!ended.length) throw closed();
}
