import { loadLocalMessages, loadNewestMessages } from '@/areas/messages/localMessages';
import { isUnavailableLocalText } from '@/areas/messages/mergeCopies';
import type { LocalMessage } from '@/areas/messages/records';
import { compactMessagePreview } from '@/areas/richText';
import { fieldsOf, firstText } from '@/base/fields';
import { isGroup, type ListedConversation, lastEditOf, messagesKeyOf } from '../records';

const previewLength = 240;
/** The server says the same of a conversation whose last message was deleted. */
export const deletedMessage = '🚫 Message deleted';

/** The last message of a conversation on this phone. */
interface LocalEnd {
  lastMessage: string;
  lastTs: number;
  /** The time of the newest message, visible or not. */
  reachesTo: number;
  editedAt?: number;
}

export const senderOf = (message: LocalMessage): string =>
  firstText(message, 'senderOvUserId', 'senderUid', 'sender_uid', 'sender');

function isShown(owner: string, message: LocalMessage): boolean {
  const deletedFor = message.deletedFor ?? fieldsOf(message).deleted_for;
  const isDeletedHere = Array.isArray(deletedFor) && deletedFor.includes(owner);
  return !message.expired && message.type !== 'system' && !isDeletedHere;
}

function previewOf(owner: string, message: LocalMessage, isInGroup: boolean): string {
  if (message.deleted) return deletedMessage;
  const text = compactMessagePreview(message, previewLength);
  const [firstName] = (message.senderName ?? '').split(' ');
  return isInGroup && firstName && senderOf(message) !== owner ? `${firstName}: ${text}` : text;
}

/** Null where this phone knows no more than the server. */
export function endOf(
  owner: string,
  messages: readonly LocalMessage[],
  isInGroup: boolean,
): LocalEnd | null {
  const newest = messages.at(-1);
  if (!newest) return null;
  const shown = messages.findLast((message) => isShown(owner, message));
  if (!shown) return { lastMessage: '', lastTs: 0, reachesTo: newest.ts };
  if (isUnavailableLocalText(shown.text ?? '')) return null;
  return {
    lastMessage: previewOf(owner, shown, isInGroup),
    lastTs: shown.ts,
    reachesTo: newest.ts,
    editedAt: shown.editedAt,
  };
}

async function findEnd(owner: string, record: ListedConversation): Promise<LocalEnd | null> {
  const key = messagesKeyOf(record);
  const { messages, isWhole } = await loadNewestMessages(owner, key);
  const end = endOf(owner, messages, isGroup(record));
  if (end?.lastTs !== 0) return end;
  // If none of the newest messages is visible, an older one may be.
  const all = isWhole ? messages : await loadLocalMessages(owner, key);
  // A new group has only news, while the server has words for it.
  if (all.every(({ type }) => type === 'system')) return null;
  return endOf(owner, all, isGroup(record));
}

/**
 * Adds the text of the last message, which the server can't read, and messages that haven't been
 * sent yet.
 */
export async function withLocalPreview(
  owner: string,
  record: ListedConversation,
): Promise<ListedConversation> {
  try {
    const end = await findEnd(owner, record);
    const { listedTs = record.lastTs } = record;
    if (!end || end.reachesTo < listedTs) return record;
    // The new words of an edited message may still be on their way to this phone.
    if (end.lastTs <= listedTs && (end.editedAt ?? 0) < lastEditOf(record)) return record;
    return { ...record, lastMessage: end.lastMessage, lastTs: end.lastTs || record.lastTs };
  } catch {
    // Keep the server's record if the phone's messages can't be read.
    return record;
  }
}
