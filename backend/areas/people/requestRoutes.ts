import {
  acknowledgeAcceptances,
  announceAcceptance,
  announceContactRequest,
  type ContactAcceptance,
  contactAcceptances,
} from '../../../contract/contactRequests';
import type { PushService } from '../../dev/pushService';
import type { Answer } from '../answer';
import { type Backend, Refusal } from '../area';

interface Sender {
  name: string;
  phone: string;
  avatar: string;
}

/** Requests from the caller ($1) to the person to notify ($2). */
const openRequest = `from_uid = $1 and to_uid = $2 and status = 'pending'`;
const acceptedRequest = `from_uid = $2 and to_uid = $1 and status = 'accepted'
  and relationship_refusal($1, $2) is null`;

export const announceRequest = (
  pushes: PushService,
  sender: { id: string; name: string },
  recipient: string,
  wish: string,
) =>
  pushes.send(recipient, {
    type: 'contact_request',
    recipientOvUserId: recipient,
    fromUid: sender.id,
    fromName: sender.name,
    title: 'Contact request',
    body: `${sender.name} ${wish}`,
  });

/** Sends the pushes for contact requests, and answers phones that may have missed some. */
export function answerRequests(answer: Answer, { database, pushes }: Backend): void {
  /**
   * The caller's own account, if there is such a request and the other person wants to be notified.
   */
  async function findSender(me: string, recipient: string, request: string): Promise<Sender> {
    const [sender] = await database.query<Sender>(
      `select display_name as name, phone, coalesce(photo_url, '') as avatar from ov_users
       where id = $1 and not has_blocked($2, $1) and exists (
         select from ov_contact_requests where ${request}
       )`,
      [me, recipient],
    );
    if (!sender) throw new Refusal(403, 'no_request', 'There is no such request between you two.');
    return sender;
  }

  answer(announceContactRequest, async ({ recipientOvUserId: recipient }, { me }) => {
    const { name } = await findSender(me, recipient, openRequest);
    // Strangers can send these, so each request has one push.
    const [isNew] = await database.query(
      `update ov_contact_requests set announced_at = now()
       where ${openRequest} and announced_at is null returning id`,
      [me, recipient],
    );
    const wish = 'wants to add you as a contact.';
    if (isNew) await announceRequest(pushes, { id: me, name }, recipient, wish);
    // Phones that are offline find the request later by themselves.
    return { sent: 1 };
  });

  answer(announceAcceptance, async ({ recipientOvUserId: recipient }, { me }) => {
    const { name, phone, avatar } = await findSender(me, recipient, acceptedRequest);
    const sent = await pushes.send(recipient, {
      type: 'contact_request_accepted',
      recipientOvUserId: recipient,
      acceptedByUid: me,
      acceptedByName: name,
      acceptedByPhone: phone,
      acceptedByAvatar: avatar,
      title: 'Contact request accepted',
      body: `${name} is your contact now.`,
    });
    return { sent };
  });

  answer(contactAcceptances, async (_request, { me }) => {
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
       where user_id = $1 order by accepted_at`,
      [me],
    );
    return { events: rows.map(({ event }) => event) };
  });

  answer(acknowledgeAcceptances, async ({ ids }, { me }) => {
    await database.query(
      `delete from ov_contact_acceptances where user_id = $1 and id::text = any ($2)`,
      [me, ids],
    );
  });
}
