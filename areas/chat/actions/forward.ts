import type { ChatMessage } from '@/areas/messages/records';
import {
  cloneRichDocumentForForward,
  isPlainDocument,
  type OrvantaRichDocument,
  type OrvantaRichNode,
  richMessagePlainFallback,
} from '@/areas/richText';
import type { RichImageAttributes } from '@/areas/richText/document/records';
import { openRichPicture } from '@/areas/richText/pictures/openPicture';
import type { ChatSession } from '../chat.types';
import { addToComposer, documentOfText } from '../composer/composer';
import { storeInlinePicture } from '../composer/inlinePicture';
import { pictureKeysOf } from '../keys/pictureKeys';
import { mediaTypeOf } from '../media/attachment';
import { prepareMediaUri } from '../media/mediaSource';

async function contentOf(
  chat: ChatSession,
  message: ChatMessage,
): Promise<OrvantaRichDocument | null> {
  const mediaType = mediaTypeOf(message);
  if (mediaType === 'image') {
    return message.fileKey ? documentOfPhoto(chat, message) : cloneRichDocumentForForward(message);
  }
  // The caption alone isn't what somebody wants to pass on.
  if (mediaType) return null;
  const document = cloneRichDocumentForForward(message);
  // Members who have joined a group since don't have the key of its pictures.
  if (document && chat.isGroup) return withOwnPictures(chat, message, document);
  const text = richMessagePlainFallback(message);
  return document ?? (text ? documentOfText(text) : null);
}

/** The document with its encrypted pictures stored again. */
async function withOwnPictures<Node extends Pick<OrvantaRichNode, 'content' | 'attrs'>>(
  chat: ChatSession,
  message: ChatMessage,
  node: Node,
): Promise<Node> {
  const { attrs, content } = node;
  if (attrs?.encrypted) {
    const picture = attrs as RichImageAttributes;
    const uri = await openRichPicture(picture, () => pictureKeysOf(chat, message));
    const { width, height, caption, wrap, align, alt, title } = picture;
    const stored = await storeInlinePicture(chat, { uri, mime: picture.mimeType });
    return { ...node, attrs: { ...stored, width, height, caption, wrap, align, alt, title } };
  }
  if (!content) return node;
  return {
    ...node,
    content: await Promise.all(content.map((child) => withOwnPictures(chat, message, child))),
  };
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
 * Puts the messages into the composer, below what is there, with lines between them. Nothing is sent.
 * Throws when there was something that can't be carried, after the others are in the composer.
 */
export async function forwardMessages(
  chat: ChatSession,
  messages: readonly ChatMessage[],
): Promise<void> {
  const contents = await Promise.all(messages.map((message) => contentOf(chat, message)));
  const carried = contents.filter((document) => document !== null);
  if (!carried.length) {
    throw new Error(
      messages.length > 1
        ? 'Selected messages cannot be forwarded from this screen.'
        : 'This message type cannot be forwarded from this screen.',
    );
  }
  const line: OrvantaRichNode = { type: 'horizontal_rule' };
  const content = carried.flatMap((one, index) => [...(index ? [line] : []), ...one.content]);
  const plainText = messages
    .filter((_, index) => contents[index])
    .map(richMessagePlainFallback)
    .filter(Boolean)
    .join('\n\n');
  const document: OrvantaRichDocument = { type: 'doc', content };
  addToComposer(chat, { document, plainText });
  chat.store.setState((now) => ({ richMode: !isPlainDocument(now.document) }));
  const left = messages.length - carried.length;
  if (left) {
    const which = left === 1 ? 'One of the selected messages' : `${left} of the selected messages`;
    throw new Error(`${which} cannot be forwarded from this screen.`);
  }
}
