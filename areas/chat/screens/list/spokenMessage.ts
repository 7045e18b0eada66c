import { isMediaType, mediaWords } from '@/areas/messages/mediaKinds';
import type { ChatMessage } from '@/areas/messages/records';
import { richMessagePlainFallback } from '@/areas/richText';
import { formatTime } from '@/base/dates';
import { mediaTypeOf } from '../../media/attachment';

interface Spoken {
  senderName: string;
  /** What a card shows beside the message's words, such as an amount. */
  card?: string;
  /** Of own messages: whether it has arrived. */
  status?: string;
}

/** All that a message shows. Phones read it out in place of the bubble and what is in it. */
export function spokenMessage(message: ChatMessage, { senderName, card, status }: Spoken): string {
  const { replyTo, reactions = {}, edited, starredBy, ts } = message;
  const type = mediaTypeOf(message);
  const quotedType = replyTo?.type ?? '';
  const quoted = isMediaType(quotedType) ? mediaWords[quotedType].name : replyTo?.text;
  const words = richMessagePlainFallback(message);
  const emojis = Object.values(reactions);
  return [
    `${senderName}, ${formatTime(ts)}: ${[type && mediaWords[type].name, words].filter(Boolean).join(': ') || 'Message'}`,
    card,
    // The words of what it answers may not be here yet.
    replyTo && [`Answers ${replyTo.senderName || 'a message'}`, quoted].filter(Boolean).join(': '),
    emojis.length > 0 && `Reactions: ${emojis.join(' ')}`,
    edited && 'Edited',
    starredBy?.length && 'Starred',
    status,
  ]
    .filter(Boolean)
    .join('. ');
}
