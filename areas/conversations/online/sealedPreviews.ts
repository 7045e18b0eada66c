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
import {
  counterpartOf,
  isGroup,
  type ListedConversation,
  lastMessageNameOf,
  messagesKeyOf,
} from '../records';

/** Only rows near the top are worth decrypting. */
const maxDecrypted = 20;

/** Keys may arrive late, but some never do: the row then keeps saying "New message". */
const maxFailures = 5;

/** Each under the name that `lastMessageNameOf` gives it. */
export type LastMessages = ReadonlyMap<string, MessageInput>;

const isSealed = ({ lastMessage, lastTs, listedTs }: ListedConversation) =>
  lastMessage === sealedPreview && lastTs === listedTs;

/**
 * Decrypts the last messages of closed chats for their previews. Those that came with the listing needn't be
 * fetched. Rejects where another attempt may read more.
 */
export async function readSealedPreviews(
  online: OnlineList,
  listed: LastMessages = new Map(),
): Promise<void> {
  const { session, asked, failures } = online;
  const newest = [...session.records].sort((one, other) => other.lastTs - one.lastTs);
  const words = new Map<string, string>();
  let isAllRead = true;
  for (const record of newest.slice(0, maxDecrypted).filter(isSealed)) {
    if (!online.isOpen) return;
    const name = lastMessageNameOf(record);
    if (asked.has(name)) continue;
    const text = await unseal(session, record, listed.get(name)).catch(() => null);
    const failed = (failures.get(name) ?? 0) + 1;
    if (text !== null || failed === maxFailures) asked.add(name);
    else isAllRead = false;
    failures.set(name, failed);
    if (text) words.set(name, text);
  }
  const withWords = (record: ListedConversation) => {
    const lastMessage = isSealed(record) && words.get(lastMessageNameOf(record));
    return lastMessage ? { ...record, lastMessage } : record;
  };
  if (words.size) await changeRecords(session, async (records) => records.map(withWords));
  if (!isAllRead) throw new Error('A line or a key is missing.');
}

async function fetchLastMessage(record: ListedConversation): Promise<MessageInput | undefined> {
  if (!isGroup(record)) return (await listMessages(record.supabaseId, 1))[0];
  const [row] = await listGroupMessages(record.supabaseId, 1);
  return row && messageOfRow({ ...row });
}

/** The text for the preview, or null if it can't be read. Neither saves the message nor marks it as delivered. */
async function unseal(
  { owner, contacts }: ListSession,
  record: ListedConversation,
  listed: MessageInput | undefined,
) {
  const chat: ChatRef = {
    me: owner,
    isGroup: isGroup(record),
    conversationId: messagesKeyOf(record),
    contactUid: isGroup(record) ? '' : counterpartOf(owner, record),
  };
  const message = listed ?? (await fetchLastMessage(record));
  if (!message) return '';
  const ring = await openKeyRing(chat);
  await findKeys(chat, ring, [encryptionVersionForMessage(message)]);
  const content = decodeStoredMessageContent(cipherOf(message), message, chat.isGroup, ring);
  const read = normalizeLocalMessage(chat.conversationId, { ...message, ...content });
  if (!read) return '';
  const senderName = contacts?.find(({ ovUserId }) => ovUserId === senderOf(read))?.name;
  return endOf(owner, [{ ...read, senderName }], chat.isGroup)?.lastMessage ?? null;
}
