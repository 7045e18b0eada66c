import type { ChatMessage } from '@/areas/messages/records';
import {
  cloneRichDocumentForForward,
  isPlainDocument,
  type OrvantaRichDocument,
  type OrvantaRichNode,
} from '@/areas/richText';
import type { ChatSession } from '../chat.types';
import { documentOfText, showInComposer } from '../composer/composer';
import { wordsOf } from './messageActions';

/** What a preview says of a message without words. */
const isWordless = (text: string) => !text || text === 'Message';

function contentOf(message: ChatMessage): OrvantaRichDocument | null {
  const text = wordsOf(message);
  return cloneRichDocumentForForward(message) ?? (isWordless(text) ? null : documentOfText(text));
}

/**
 * Puts the messages into the composer as one new message, with lines between them. Nothing is sent.
 * Throws when none of them has anything to carry.
 */
export function forwardMessages(chat: ChatSession, messages: readonly ChatMessage[]): void {
  const contents = messages.map(contentOf);
  if (!contents.some(Boolean)) {
    throw new Error(
      messages.length > 1
        ? 'Selected messages cannot be forwarded from this screen.'
        : 'This message type cannot be forwarded from this screen.',
    );
  }
  const line: OrvantaRichNode = { type: 'horizontal_rule' };
  // A message without words leaves a gap between two lines.
  const content = contents.flatMap((document, index) => [
    ...(index ? [line] : []),
    ...(document?.content ?? []),
  ]);
  const plainText = messages
    .map(wordsOf)
    .filter((text) => !isWordless(text))
    .join('\n\n');
  const document: OrvantaRichDocument = { type: 'doc', content };
  showInComposer(chat, { document, plainText });
  chat.store.setState({ richMode: !isPlainDocument(document) });
}
