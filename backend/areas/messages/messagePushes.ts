/*
 * Answers phones that ask for a push about a message or a group invitation, or that confirm a
 * delivery. A phone names the row by id, and each handler first looks up one that fits the
 * request, refusing when there is none. Who sent a message and who hears of it come from the
 * database. A direct push carries a token that the receiving phone hands back later, which marks
 * the message as delivered.
 */
import { announceInvitation } from '../../../contract/groups';
import { announceGroupMessage, announceMessage, confirmDelivery } from '../../../contract/pushes';
import type { Answer } from '../answer';
import { type Backend, Refusal } from '../area';

/** The push for a message. Its text is encrypted by the sender's phone. */
interface AnnouncedMessage {
  /** The key of a direct conversation, or the row id of a group. */
  conversationId: string;
  groupId: string | null;
  senderName: string;
  messageType: string;
  keyVersion: string;
  timestamp: string;
  deliveryAckToken: string;
  receivers: string[];
}

/**
 * Selects by sender too, so another person's message looks just like a missing one. The time
 * becomes whole milliseconds as text: 12.3456 seconds gives "12345".
 */
const ownMessageSql = `
  select conversation_key as "conversationId", group_id as "groupId",
    coalesce(nullif(display_name, ''), 'Orvanta') as "senderName",
    message_type as "messageType", coalesce(message.metadata ->> 'key_version', '1') as "keyVersion",
    floor(extract(epoch from sent_at) * 1000)::text as timestamp,
    delivery_token(message.id) as "deliveryAckToken",
    array(select people_to_notify(message)::text) as receivers
  from ov_messages message
  join ov_conversations conversation on conversation.id = conversation_id
  join ov_users sender on sender.id = sender_user_id
  where message.id = as_uuid($1) and sender_user_id = $2`;

const isCipherText = (text: string) => text.startsWith('OV2.');

export function answerPushes(answer: Answer, { database, pushes }: Backend): void {
  async function announce(me: string, messageId: string, preview: string): Promise<void> {
    const [message] = await database.query<AnnouncedMessage>(ownMessageSql, [messageId, me]);
    if (!message) throw new Refusal(404, 'no_such_message', 'You have sent no such message.');
    const { receivers, conversationId, groupId, deliveryAckToken, ...described } = message;
    // Only the preview comes from the request, and it is blanked unless it starts with "OV2."; the
    // readable texts are fixed. A group push gets no token, so only direct messages can be
    // confirmed from their push.
    const push = {
      ...described,
      type: 'chat_message',
      conversationId,
      ...(groupId ? { groupId } : { convId: conversationId, deliveryAckToken }),
      messageId,
      senderUid: me,
      preview: 'New message',
      body: 'New message',
      encryptedPreview: isCipherText(preview) ? preview : '',
    };
    await Promise.all(
      receivers.map((receiver) =>
        pushes.send(
          receiver,
          { ...push, receiverUid: receiver, recipientOvUserId: receiver },
          // The phone itself shows it, for which a sleeping one has to wake.
          { isUrgent: true },
        ),
      ),
    );
  }

  for (const path of [announceMessage, announceGroupMessage]) {
    answer(path, async ({ messageId, encryptedPreview }, { me }) =>
      announce(me, messageId, encryptedPreview),
    );
  }

  // Uses no session: message, receiver and token must fit together instead.
  answer(confirmDelivery, async ({ messageId, receiverUid, deliveryAckToken }) => {
    const [message] = await database.query(
      `select from ov_messages where id = as_uuid($1)
         and receiver_user_id = as_uuid($2) and delivery_token(id) = $3`,
      [messageId, receiverUid, deliveryAckToken],
    );
    if (!message) throw new Refusal(403, 'no_delivery', 'This delivery cannot be confirmed.');
    // Only a message still at "sent" changes. A second confirmation therefore succeeds too, but
    // keeps the first delivery time.
    await database.query(
      `update ov_messages set status = 'delivered', delivered_at = now()
       where id = $1 and status = 'sent'`,
      [messageId],
    );
  });

  // Sends nothing itself, and refuses an invitation that is no longer pending.
  answer(announceInvitation, async ({ invitationId }, { me }) => {
    const [invitation] = await database.query(
      `select from ov_group_invitations invitation
       where invitation.id = as_uuid($1) and inviter_user_id = $2
         and invitation_status(invitation) = 'pending'`,
      [invitationId, me],
    );
    if (!invitation) throw new Refusal(404, 'no_invitation', 'You have sent no such invitation.');
    // The database has told them already, with the invitation.
    return { sent: 1 };
  });
}
