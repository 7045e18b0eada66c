import { localMessageServerIds, toLocalMessages } from '@/areas/messages/localRecord';
import { isUnavailableLocalText } from '@/areas/messages/mergeCopies';
import type { ChatMessage, LocalMessage, MessageInput } from '@/areas/messages/records';
import { encryptionVersionForMessage } from '@/areas/messages/toRow';
import {
  getLocalTerminationCutoff,
  rowTimeMs,
} from '@/areas/people/relationships/terminationCutoffs';
import type { ChatSession } from '../chat.types';
import { findKeys, type KeyRing, openKeyRing } from '../keys/keyRing';
import { cipherOf, decodeStoredMessageContent } from './decode';
import { forgetDeleted } from './forgetDeleted';
import { cleanMessage, knownSenderName, withOwnContent, withOwnQuote } from './messageRows';
import { findLateQuotes, showDecrypted } from './quotes';

/**
 * Messages that the server hasn't confirmed have the time of this phone's clock, which may be off
 * by this much.
 */
const clockDifference = 3_600_000;

type Copies = Map<string, LocalMessage>;

const isReadable = (copy: LocalMessage | undefined): copy is LocalMessage =>
  copy !== undefined && !isUnavailableLocalText(copy.text ?? '');

/** The phone's copies from the time of these rows on, by every id that the server may use. */
function copiesOf({ shown }: ChatSession, [oldest]: readonly MessageInput[]): Copies {
  const copies = shown.since(Number(oldest?.ts) - clockDifference);
  return new Map(copies.flatMap((copy) => localMessageServerIds(copy).map((id) => [id, copy])));
}

/** Whether the phone has the words of this row already, so that nothing need be decrypted. */
const hasWords = (copy: LocalMessage | undefined, row: MessageInput): copy is LocalMessage =>
  isReadable(copy) && cipherOf(copy) === cipherOf(row);

function decode(chat: ChatSession, row: MessageInput, copies: Copies, ring: KeyRing): MessageInput {
  const copy = copies.get(String(row.id));
  const cipherText = cipherOf(row);
  const cleaned = cleanMessage(chat.me, row);
  const known = { ...cleaned, senderName: copy?.senderName } as ChatMessage;
  const senderName = knownSenderName(chat, known) || undefined;
  if (cipherText && hasWords(copy, row)) return { ...withOwnContent(cleaned, copy), senderName };
  const content = decodeStoredMessageContent(cipherText, cleaned, chat.isGroup, ring);
  return { ...withOwnQuote(cleaned, copy), ...content, senderName };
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
 * Decrypts, shows and stores rows, oldest first. Returns the messages that weren't on the phone.
 * `knownFrom` is since when they are all that was sent.
 */
export async function receiveRows(
  chat: ChatSession,
  rows: MessageInput[],
  isCurrent: () => boolean,
  knownFrom?: number,
): Promise<LocalMessage[]> {
  if (!rows.length) return [];
  const ring = await openKeyRing(chat);
  const copies = copiesOf(chat, rows);
  const copyOf = (row: MessageInput) => copies.get(String(row.id));
  // What has expired here already expires on the server a little later.
  const current = rows.filter((row) => !copyOf(row)?.expired);
  const sealed = current.filter((row) => cipherOf(row) && !hasWords(copyOf(row), row));
  await findKeys(chat, ring, sealed.map(encryptionVersionForMessage));
  if (!isCurrent()) return [];

  const decoded = toLocalMessages(
    chat.conversationId,
    current.map((row) => ({
      ...decode(chat, row, copies, ring),
      knownFrom: row === rows.at(-1) ? knownFrom : undefined,
    })),
  );
  const messages = await showDecrypted(chat, decoded);
  await findLateQuotes(chat, messages);
  const deleted = current.filter(({ deleted }) => deleted).map(copyOf);
  await forgetDeleted(
    chat,
    deleted.filter((copy) => copy !== undefined).filter((copy) => !copy.deleted),
  );
  return messages.filter((message) => !copies.has(message.supabaseId ?? ''));
}
