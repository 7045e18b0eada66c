import type { ChatMessage } from '@/areas/messages/records';
import {
  cloneRichDocumentForForward,
  isPlainDocument,
  type OrvantaRichDocument,
  type OrvantaRichNode,
} from '@/areas/richText';
import type { ChatSession } from '../chat.types';
import { documentOfText, showInComposer } from '../composer/composer';
import { storeInlinePicture } from '../composer/inlinePicture';
import { mediaTypeOf } from '../media/attachment';
import { prepareMediaUri } from '../media/mediaSource';
import { wordsOf } from './messageActions';

/** What a preview says of a message without words. */
const isWordless = (text: string) => !text || text === 'Message';

async function contentOf(
  chat: ChatSession,
  message: ChatMessage,
): Promise<OrvantaRichDocument | null> {
  const mediaType = mediaTypeOf(message);
  if (mediaType === 'image' && message.fileKey) return documentOfPhoto(chat, message);
  // The caption alone isn't what somebody wants to pass on.
  if (mediaType && mediaType !== 'image') return null;
  const text = wordsOf(message);
  return cloneRichDocumentForForward(message) ?? (isWordless(text) ? null : documentOfText(text));
}

/**
 * The photo with its caption below. It is stored again, as a picture of the new message: the old one
 * may be deleted.
 */
async function documentOfPhoto(
  chat: ChatSession,
  message: ChatMessage,
): Promise<OrvantaRichDocument> {
  const uri = await prepareMediaUri(message);
  const picture = { uri, mime: message.mediaMime || 'image/jpeg' };
  const stored = await storeInlinePicture(chat, picture);
  const attrs = { ...stored, wrap: 'block', align: 'center' } as const;
  const caption = cloneRichDocumentForForward(message);
  return {
    type: 'doc',
    content: [
      { type: 'paragraph', content: [{ type: 'inline_image', attrs }] },
      ...(caption?.content ?? []),
    ],
  };
}

/**
 * Puts the messages into the composer as one new message, with lines between them. Nothing is sent.
 * Throws when none of them has anything to carry.
 */
export async function forwardMessages(
  chat: ChatSession,
  messages: readonly ChatMessage[],
): Promise<void> {
  const contents = await Promise.all(messages.map((message) => contentOf(chat, message)));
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
    .filter((_, index) => contents[index])
    .map(wordsOf)
    .filter((text) => !isWordless(text))
    .join('\n\n');
  const document: OrvantaRichDocument = { type: 'doc', content };
  showInComposer(chat, { document, plainText });
  chat.store.setState({ richMode: !isPlainDocument(document) });
}
