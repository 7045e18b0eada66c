/*
 * Confirms that a contact request or its acceptance exists, and hands out the acceptances that a
 * phone hasn't heard of. Both announcing routes share one check and differ only in the condition
 * on the request; they send nothing themselves. An acceptance is listed until the phone
 * acknowledges its id.
 */
import {
  acknowledgeAcceptances,
  announceAcceptance,
  announceContactRequest,
  type ContactAcceptance,
  contactAcceptances,
} from '../../../contract/contactRequests';
import type { Answer } from '../answer';
import { type Backend, Refusal } from '../area';

/** Requests from the caller ($1) to the person to notify ($2). */
const openRequest = `from_uid = $1 and to_uid = $2 and status = 'pending'`;
/**
 * The roles are turned round here, as the caller is the one who accepted. If Ann asked Ben, Ben
 * announces it: he is $1, and Ann, from whom the request came, is $2.
 */
const acceptedRequest = `from_uid = $2 and to_uid = $1 and status = 'accepted'
  and relationship_refusal($1, $2) is null`;

/** Answers phones that may have missed pushes for contact requests. */
export function answerRequests(answer: Answer, { database }: Backend): void {
  /** The database has told them already, with the request or its acceptance. */
  async function requireRequest(me: string, recipient: string, request: string) {
    // `request` becomes part of the statement's text, so it has to be one of the constants above
    // and never input. A `select` without columns still gives a row, which is all that the check
    // needs.
    const [found] = await database.query(
      `select from ov_contact_requests where ${request} and not has_blocked($2, $1)`,
      [me, recipient],
    );
    if (!found) throw new Refusal(403, 'no_request', 'There is no such request between you two.');
    return { sent: 1 };
  }

  answer(announceContactRequest, ({ recipientOvUserId: recipient }, { me }) =>
    requireRequest(me, recipient, openRequest),
  );
  answer(announceAcceptance, ({ recipientOvUserId: recipient }, { me }) =>
    requireRequest(me, recipient, acceptedRequest),
  );

  // On equal keys the right side of `||` wins, so `id` is that of the acceptance, whatever the
  // identity contains. Rows whose relationship isn't active are left out by the join but not
  // deleted.
  answer(contactAcceptances, async (_request, { me, session }) => {
    // Not if the relationship has ended since.
    const rows = await database.query<{ event: ContactAcceptance }>(
      `select public_identity(person) || jsonb_build_object(
         'id', acceptance.id,
         'acceptedAt', accepted_at,
         'requestType', request_type,
         'relationshipId', relationship_id,
         'historicalUserId', historical_user_id,
         'historicalRelationshipId', (newest_relationship(user_id, historical_user_id)).id
       ) as event
       from ov_contact_acceptances acceptance
       join ov_users person on person.id = accepted_by
       join ov_relationships relationship on relationship.id = relationship_id and state = 'active'
       where user_id = $1 and phone_of($2) <> all (heard_by) order by accepted_at`,
      [me, session.token],
    );
    return { events: rows.map(({ event }) => event) };
  });

  // Ids of other people's acceptances match no row, and a repeated acknowledgement changes
  // nothing.
  answer(acknowledgeAcceptances, async ({ ids }, { me, session }) => {
    await database.query(
      `update ov_contact_acceptances set heard_by = heard_by || phone_of($3)
       where user_id = $1 and id::text = any ($2) and phone_of($3) <> all (heard_by)`,
      [me, ids, session.token],
    );
  });
}
