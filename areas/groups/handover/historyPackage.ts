import { isMediaType } from '@/areas/messages/mediaKinds';
import { isUnavailableLocalText } from '@/areas/messages/mergeCopies';
import type { LocalMessage, MessageInput, ReplyQuote } from '@/areas/messages/records';
import { compactMessagePreview, richImagesOf } from '@/areas/richText';
import { type Fields, fieldsOf, timeOf } from '@/base/fields';

/** A message as it travels to a newcomer's phone: its words, without files and receipts. */
export interface HandedOnMessage {
  id: string;
  conversationId: string;
  sender: string | null;
  senderOvUserId: string | null;
  senderName: string | null;
  text: string;
  plainText: string;
  type: string;
  caption: string;
  ts: number;
  /** Its text had pictures, which stay where they are. */
  hasPictures: boolean;
  replyTo: ReplyQuote | null;
  reply_to_message_id: string | null;
  historyTransferred: true;
}

/** From the first moment up to, but without, the second. */
interface TimeRange {
  from: number;
  to: number;
}

/** Null unless both ends are known, in their order. */
export function rangeBetween(from: unknown, to: unknown): TimeRange | null {
  const range = { from: timeOf(from), to: timeOf(to) };
  return range.from < range.to ? range : null;
}

const isWithin = ({ from, to }: TimeRange, time: number) => time >= from && time < to;

const neverSent = new Set<string | undefined>(['sending', 'queued', 'failed']);

const isWorthHandingOn = ({ type, status, deleted, deletedFor, expired, text }: LocalMessage) =>
  type !== 'system' &&
  !neverSent.has(status) &&
  !deleted &&
  !deletedFor?.length &&
  !expired &&
  !isUnavailableLocalText(text ?? '');

/** The messages of this phone that a newcomer was granted. Only to its owner is the owner "You". */
export function messagesToHandOn(
  messages: readonly LocalMessage[],
  range: TimeRange,
  ownName: string,
): HandedOnMessage[] {
  const named = <Item extends { senderName?: string | null }>(item: Item): Item =>
    item.senderName === 'You' ? { ...item, senderName: ownName } : item;
  return messages
    .filter((message) => isWithin(range, message.ts) && isWorthHandingOn(message))
    .map((message) => {
      const { replyTo, ...others } = handedOn(message);
      return { ...named(others), replyTo: replyTo && named(replyTo) };
    });
}

function handedOn(message: LocalMessage): HandedOnMessage {
  const { sender, senderUid, senderOvUserId, text, plainText, replyTo } = message;
  const { message_type, reply_to_message_id, hasPictures }: Fields = message;
  return {
    id: message.id,
    conversationId: message.conversationId,
    sender: sender || senderOvUserId || senderUid || null,
    senderOvUserId: senderOvUserId || sender || null,
    senderName: message.senderName || null,
    text: text || plainText || '',
    plainText: plainText || text || '',
    type: message.type || String(message_type || 'text'),
    caption: message.caption || '',
    ts: message.ts,
    hasPictures: hasPictures === true || richImagesOf(message).length > 0,
    replyTo: replyTo ?? null,
    reply_to_message_id: reply_to_message_id ? String(reply_to_message_id) : replyTo?.id || null,
    historyTransferred: true,
  };
}

/** Files and pictures stay where they are: a newcomer reads that there was one. */
function withNoteOnFile(message: HandedOnMessage): HandedOnMessage {
  const { text, caption, hasPictures } = message;
  const type = hasPictures ? 'image' : message.type;
  if (!isMediaType(type)) return message;
  const note = `${compactMessagePreview({ type })} · not part of the shared history`;
  const words = [text || caption, note].filter(Boolean).join('\n');
  return { ...message, type: 'text', text: words, plainText: words };
}

/** Takes only what lies in the granted range: the sending phone isn't trusted with it. */
export function readHandedOn(
  json: string,
  range: TimeRange,
  conversationId: string,
): MessageInput[] {
  const records: unknown = JSON.parse(json);
  return (Array.isArray(records) ? records : [])
    .map(fieldsOf)
    .filter(({ ts }) => typeof ts === 'number' && isWithin(range, ts))
    .map((record) => {
      const taken: Fields = { ...withNoteOnFile(handedOn(record as LocalMessage)) };
      return { ...taken, conversationId, status: record.status || 'read' } as MessageInput;
    });
}
