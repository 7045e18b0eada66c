/*
 * Turns a reply typed into a notification into an encrypted, stored message, then announces it by
 * push. `sendReply` checks the text and id, finds the conversation and key version, encrypts,
 * stores and only then announces. A group uses its active key version, while a direct chat uses
 * that of the answered message, which `answeredKeyVersion` first checks against the chat.
 */
import { rowIdOf } from '@/areas/chat/keys/envelopes';
import { sendChatPushNotification } from '@/areas/chat/sending/push';
import { getActiveGroupCryptoKeyVersion, sendGroupMessage } from '@/areas/groups/groupService';
import { insertMessage } from '@/areas/messages/repositories/messagesRepository';
import { type ChatCipherText, textCipherOf } from '@/base/crypto';
import { fieldsOf, firstText, isUuid } from '@/base/fields';
import { supabase } from '@/server/client';
import { pushText } from '@/server/pushFields';
import { chatRefOf, keyFor } from './chatKey';
import type { ChatAction, NotifiedChat } from './notifiedChat.types';

/** Encrypts and stores a typed reply. Returns its text. */
export async function sendReply({ push, operationId, chat }: ChatAction): Promise<string> {
  const text = firstText(push, 'reply');
  if (!text) throw new Error('Enter a reply first');
  // Used as the message's id, so that a repeated action stores nothing twice.
  if (!isUuid(operationId)) throw new Error('Notification reply identifier is missing');
  const ref = chatRefOf(chat);
  const conversationId = await rowIdOf(ref);
  // A direct reply is tied to the message it answers, so a notification whose message doesn't fit
  // the chat is refused here, before anything is encrypted or stored.
  const keyVersion = chat.isGroup
    ? await getActiveGroupCryptoKeyVersion(conversationId)
    : await answeredKeyVersion(chat, conversationId, pushText(push, 'deliveredMessage'));
  // Versions start above 0: with 0 no key is looked up, and the reply fails below just as when
  // `keyFor` finds none.
  const key = keyVersion > 0 ? await keyFor({ ...chat, keyVersion }) : null;
  if (key === null) throw new Error('Open this chat to restore its encryption key');
  const encryptedText = textCipherOf(chat.isGroup, keyVersion).encrypt(text, key);

  const reply = { id: operationId, conversationId, encryptedText, keyVersion };
  const stored = await (chat.isGroup ? storeInGroup(reply) : storeDirect(reply, chat));
  if (!stored?.id) throw new Error('The server did not confirm the reply');

  // Comes after storing, as the push carries the stored id. An unsent push is only logged, because
  // an error would report a saved reply as failed.
  const isAnnounced = await sendChatPushNotification({
    conversationId: ref.conversationId,
    contactUid: ref.contactUid,
    messageId: stored.id,
    messageType: 'text',
    timestamp: Date.now(),
    encryptedPreview: encryptedText,
    keyVersion,
  });
  if (!isAnnounced) console.warn('[InlineChat] reply saved; push failed');
  return text;
}

/** Also checks that the answered message was sent by this person to the user. */
async function answeredKeyVersion(
  { me, peer, keyVersion }: NotifiedChat,
  conversationId: string,
  messageId: string,
): Promise<number> {
  const { data, error } = await supabase
    .from('ov_messages')
    .select('sender_user_id, receiver_user_id, conversation_id, metadata')
    .eq('id', messageId)
    .maybeSingle();
  if (error) throw error;
  // A message that isn't found gives null data, whose `undefined` receiver never equals `me`, so
  // it is refused like a wrong one.
  const matches =
    data?.receiver_user_id === me &&
    data.sender_user_id === peer &&
    data.conversation_id === conversationId;
  if (!matches) throw new Error('This notification does not match your chat');
  // A `key_version` of "3" gives 3; a missing, zero or non-numeric one falls back to the
  // notification's version.
  return Number(fieldsOf(data.metadata).key_version) || keyVersion;
}

interface SealedReply {
  id: string;
  conversationId: string;
  encryptedText: ChatCipherText;
  keyVersion: number;
}

/**
 * The id goes in as `clientMessageId` and again as `local_id`, so both name the same reply.
 */
const storeInGroup = ({ id, conversationId, encryptedText, keyVersion }: SealedReply) =>
  sendGroupMessage({
    conversationId,
    clientMessageId: id,
    encryptedText,
    keyVersion,
    metadata: { local_id: id, key_version: keyVersion, type: 'text' },
  });

const storeDirect = (
  { id, conversationId, encryptedText, keyVersion }: SealedReply,
  { me, peer }: NotifiedChat,
) =>
  insertMessage({
    id,
    local_id: id,
    conversation_id: conversationId,
    sender_user_id: me,
    receiver_user_id: peer,
    encryptedText,
    encryption_key_version: keyVersion,
    metadata: { key_version: keyVersion },
    status: 'sent',
    type: 'text',
    sent_at: Date.now(),
  });
