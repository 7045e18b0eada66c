import { localMessageServerIds, toLocalMessages } from '@/areas/messages/localRecord';
import { isUnavailableLocalText } from '@/areas/messages/mergeCopies';
import type { ChatMessage, MessageInput } from '@/areas/messages/records';
import { withoutQuotedText } from '@/areas/messages/secrecy';
import { statusRank } from '@/areas/messages/status';
import { encryptionVersionForMessage } from '@/areas/messages/toRow';
import {
  getLocalTerminationCutoff,
  rowTimeMs,
} from '@/areas/people/relationships/terminationCutoffs';
import type { ChatSession } from '../chat.types';
import { findKeys, type KeyRing, openKeyRing } from '../keys/keyRing';
import { cipherOf, decodeStoredMessageContent } from './decode';
import { cleanMessage, senderNameOf } from './messageRows';
import { findLateQuotes, showDecrypted } from './quotes';
import type { LocalChatMessage } from './shownMessages';

/**
 * Messages that the server hasn't confirmed have the time of this phone's clock, which may be off
 * by this much.
 */
const clockDifference = 3_600_000;

type Copies = Map<string, LocalChatMessage>;

const isReadable = (copy: LocalChatMessage | undefined): copy is LocalChatMessage =>
  copy !== undefined && !isUnavailableLocalText(copy.text ?? '');

/** The phone's copies from the time of these rows on, by every id that the server may use. */
export function copiesOf({ shown }: ChatSession, [oldest]: readonly MessageInput[]): Copies {
  const copies = shown.since(Number(oldest?.ts) - clockDifference);
  return new Map(copies.flatMap((copy) => localMessageServerIds(copy).map((id) => [id, copy])));
}

/** Most rows of a page are known and need no decryption. */
const isKnown = (row: MessageInput, copy: LocalChatMessage | undefined): boolean =>
  // Expired here already; the server follows a little later.
  copy?.expired ||
  (isReadable(copy) &&
    copy.supabaseId === row.supabaseId &&
    statusRank(copy.status) >= statusRank(row.status) &&
    cipherOf(copy) === cipherOf(row) &&
    JSON.stringify(copy.metadata) === JSON.stringify(row.metadata));

function decode(chat: ChatSession, row: MessageInput, copies: Copies, ring: KeyRing) {
  const copy = copies.get(String(row.id));
  const cipherText = cipherOf(row);
  const cleaned = cleanMessage(chat.me, row);
  const message = {
    ...cleaned,
    // Names and quotes come from this phone only: others could fake them.
    senderName: senderNameOf(chat, { ...cleaned, senderName: copy?.senderName } as ChatMessage),
    replyTo: copy?.replyTo?.text ? copy.replyTo : withoutQuotedText(cleaned.replyTo),
  };
  if (cipherText && isReadable(copy) && cipherOf(copy) === cipherText) {
    const { text, plainText, richDocument } = copy;
    return { ...message, text, plainText, richDocument } as MessageInput;
  }
  const content = decodeStoredMessageContent(cipherText, cleaned, chat.isGroup, ring);
  return { ...message, ...content } as MessageInput;
}

/** Leaves out messages from before the relationship ended on this phone. */
export async function filterTerminatedDirectMessageRows(
  { isGroup, me, contactUid }: ChatSession,
  rows: MessageInput[],
): Promise<MessageInput[]> {
  const cutoff = isGroup ? 0 : await getLocalTerminationCutoff(me, contactUid);
  return cutoff ? rows.filter((row) => rowTimeMs(row) > cutoff) : rows;
}

/**
 * Decrypts, shows and saves new or changed rows. Returns the messages that weren't on the phone.
 */
export async function receiveRows(
  chat: ChatSession,
  rows: MessageInput[],
  isCurrent: () => boolean,
): Promise<LocalChatMessage[]> {
  if (!rows.length) return [];
  const ring = await openKeyRing(chat);
  const copies = copiesOf(chat, rows);
  const news = rows.filter((row) => !isKnown(row, copies.get(String(row.id))));
  await findKeys(chat, ring, news.filter(cipherOf).map(encryptionVersionForMessage));
  if (!isCurrent()) return [];

  const decoded = toLocalMessages(
    chat.conversationId,
    news.map((row) => decode(chat, row, copies, ring)),
  );
  const messages = await showDecrypted(chat, decoded);
  await findLateQuotes(chat, messages);
  return messages.filter((message) => !copies.has(message.supabaseId ?? ''));
}
