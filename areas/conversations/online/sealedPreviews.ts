import type { ChatRef } from '@/areas/chat/chat.types';
import { findKeys, openKeyRing } from '@/areas/chat/keys/keyRing';
import { cipherOf, decodeStoredMessageContent } from '@/areas/chat/messages/decode';
import { messageOfRow } from '@/areas/chat/messages/messageRows';
import { listGroupMessages } from '@/areas/groups/groupService';
import { normalizeLocalMessage } from '@/areas/messages/localMessages';
import type { MessageInput } from '@/areas/messages/records';
import { listMessages } from '@/areas/messages/repositories/messagesRepository';
import { sealedPreview } from '@/areas/messages/secrecy';
import { encryptionVersionForMessage } from '@/areas/messages/toRow';
import { changeRecords, type ListSession, type OnlineList } from '../listSession';
import { endOf, senderOf } from '../onPhone/localPreviews';
import { counterpartOf, isGroup, type ListedConversation, messagesKeyOf } from '../records';

/** Further down the list nobody looks before opening the chat. */
const maxDecrypted = 20;

const nameOf = ({ id, listedTs }: ListedConversation) => `${id} ${listedTs}`;
const isSealed = ({ lastMessage, lastTs, listedTs }: ListedConversation) =>
  lastMessage === sealedPreview && lastTs === listedTs;

/** Opens the last messages that came while their chats were closed, for their words alone. */
export async function readSealedPreviews(online: OnlineList): Promise<void> {
  const { session, asked } = online;
  const newest = [...session.records].sort((one, other) => other.lastTs - one.lastTs);
  const words = new Map<string, string>();
  for (const record of newest.slice(0, maxDecrypted).filter(isSealed)) {
    if (!online.isOpen) return;
    if (asked.has(nameOf(record))) continue;
    asked.add(nameOf(record));
    // Without its words the row goes on saying that there is a message.
    const text = await unseal(session, record).catch(() => '');
    if (text) words.set(nameOf(record), text);
  }
  if (!words.size) return;
  await changeRecords(session, async (records) =>
    records.map((record) => {
      const lastMessage = isSealed(record) && words.get(nameOf(record));
      return lastMessage ? { ...record, lastMessage } : record;
    }),
  );
}

async function fetchLastMessage(record: ListedConversation): Promise<MessageInput | undefined> {
  if (!isGroup(record)) return (await listMessages(record.supabaseId, 1))[0];
  const [row] = await listGroupMessages(record.supabaseId, 1);
  return row && messageOfRow({ ...row });
}

/** The message is neither stored nor marked as received. */
async function unseal({ owner, contacts }: ListSession, record: ListedConversation) {
  const chat: ChatRef = {
    me: owner,
    isGroup: isGroup(record),
    conversationId: messagesKeyOf(record),
    contactUid: isGroup(record) ? '' : counterpartOf(owner, record),
  };
  const message = await fetchLastMessage(record);
  if (!message) return '';
  const ring = await openKeyRing(chat);
  await findKeys(chat, ring, [encryptionVersionForMessage(message)]);
  const content = decodeStoredMessageContent(cipherOf(message), message, chat.isGroup, ring);
  const read = normalizeLocalMessage(chat.conversationId, { ...message, ...content });
  if (!read) return '';
  const senderName = contacts?.find(({ ovUserId }) => ovUserId === senderOf(read))?.name;
  return endOf(owner, [{ ...read, senderName }], chat.isGroup)?.lastMessage ?? '';
}
