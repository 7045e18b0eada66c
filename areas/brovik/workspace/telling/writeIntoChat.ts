import { convId } from '@/areas/messages/directConversationKey';
import { upsertConversation } from '@/areas/messages/repositories/conversationsRepository';
import { insertMessage } from '@/areas/messages/repositories/messagesRepository';
import type { Fields } from '@/base/fields';
import type { Workspace } from '../workspace.types';

interface SentRecord {
  /** Sent again with the same one, the message is there once. */
  id?: string;
  messageId: string;
  /** What kind of record it is, such as "brovik_business_card". */
  type: string;
  /** What the chat says of it. */
  text: string;
  metadata: Fields;
  /** In milliseconds. */
  at: number;
}

/** Puts a record into the direct chat with a person. Rejects if the two aren't contacts. */
export async function writeIntoChat(
  { me }: Workspace,
  uid: string,
  { id, messageId, type, text, metadata, at }: SentRecord,
): Promise<void> {
  const conversation = convId(me, uid);
  await upsertConversation({
    conversation_key: conversation,
    type: 'direct',
    created_by_uid: me,
    participants: [me, uid],
    last_message: text,
    last_ts: at,
    lastMessageType: type,
    lastSenderUid: me,
  });
  await insertMessage({
    id,
    conversation_id: conversation,
    client_message_id: messageId,
    sender_uid: me,
    receiver_uid: uid,
    type,
    message_type: type,
    text,
    body: text,
    status: 'sent',
    ts: at,
    sent_at: at,
    metadata: { type, ...metadata },
  });
}
