import { localMessageServerIds } from '@/areas/messages/localRecord';
import { isUnavailableLocalText } from '@/areas/messages/mergeCopies';
import {
  type ChatMessage,
  deletedQuote,
  type LocalMessage,
  type ReplyQuote,
} from '@/areas/messages/records';
import { compactMessagePreview, firstRichImage, richMessagePlainFallback } from '@/areas/richText';
import { fieldsOf, firstOf, firstText } from '@/base/fields';
import type { ChatSession } from '../chat.types';
import { knownSenderName } from './messageRows';
import { showAndSave } from './showAndSave';

const quoteLength = 180;

/** A formatted message without words is quoted as its picture. */
const quotedTypeOf = (message: ChatMessage): string =>
  firstRichImage(message) && !richMessagePlainFallback(message)
    ? 'image'
    : firstText(message, 'type', 'message_type') || 'text';

function quoteOf(chat: ChatSession, message: ChatMessage): ReplyQuote {
  return {
    id: message.supabaseId || message.id,
    type: quotedTypeOf(message),
    text: message.deleted ? deletedQuote : compactMessagePreview(message, quoteLength),
    senderName: knownSenderName(chat, message) || undefined,
  };
}

/** Adds the author's name to a quote that was made before the phone had learned it. */
export function withAuthor(chat: ChatSession, quote: ReplyQuote): ReplyQuote {
  const quoted = quote.senderName ? undefined : chat.shown.find(quote.id);
  const senderName = quoted && knownSenderName(chat, quoted);
  return senderName ? { ...quote, senderName } : quote;
}

/** A restored draft has the quote only. */
export const replyQuoteOf = (chat: ChatSession, target: ChatMessage | ReplyQuote): ReplyQuote =>
  'ts' in target ? quoteOf(chat, target) : target;

/** The id of the answered message; "" without one. Rows carry nothing else of it. */
export function answeredId(message: ChatMessage): string {
  const quoted = firstText(fieldsOf(message.replyTo), 'id');
  const named = firstOf(message, 'reply_to_message_id', 'reply_to_external_id', 'reply_to');
  return quoted || (typeof named === 'string' ? named : '');
}

const isReadable = (text = '') => text !== '' && !isUnavailableLocalText(text);

/** An answer whose quote is missing or couldn't be decrypted. */
const lacksQuote = (message: LocalMessage) =>
  answeredId(message) !== '' && !isReadable(message.replyTo?.text);

/** Adds quotes to answers, as far as the answered messages are loaded. */
function fillQuotes(
  chat: ChatSession,
  answers: readonly LocalMessage[],
  findLoaded: () => readonly LocalMessage[],
): LocalMessage[] {
  let byId: Map<string, LocalMessage> | undefined;
  return answers.map((message) => {
    if (!lacksQuote(message)) return message;
    byId ??= new Map(
      findLoaded().flatMap((one) => localMessageServerIds(one).map((id) => [id, one])),
    );
    const id = answeredId(message);
    const answered = byId.get(id);
    return answered ? { ...message, replyTo: { ...quoteOf(chat, answered), id } } : message;
  });
}

/** Shows and saves decrypted messages, with their quotes. */
export async function showDecrypted(
  chat: ChatSession,
  decoded: LocalMessage[],
): Promise<LocalMessage[]> {
  const messages = fillQuotes(chat, decoded, () => [...chat.shown.loaded(), ...decoded]);
  await showAndSave(chat, messages);
  return messages;
}

/** Looks for missing quotes among all of the phone's messages. */
export async function findLateQuotes(
  chat: ChatSession,
  messages: readonly LocalMessage[],
): Promise<void> {
  const answers = messages.filter(lacksQuote);
  const filled = fillQuotes(chat, answers, () => chat.shown.since(-Infinity));
  await showAndSave(
    chat,
    filled.filter((message) => !lacksQuote(message)),
  );
}
