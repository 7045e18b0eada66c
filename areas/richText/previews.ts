import { isMediaType, mediaWords } from '@/areas/messages/mediaKinds';
import type { MessageInput } from '@/areas/messages/records';
import { firstText } from '@/base/fields';
import { normalizeOrvantaRichDocument } from './document/document';
import { plainTextFromOrvantaDocument } from './document/plainText';
import type { OrvantaRichDocument, OrvantaRichNode, RichImageAttributes } from './document/records';

const typeOf = (message: MessageInput) => firstText(message, 'type', 'message_type').toLowerCase();

/** The text of a message. A rich document's text counts even when it is empty. */
export function richMessagePlainFallback(message: MessageInput): string {
  const plainText = firstText(message, 'plainText', 'plain_text');
  if (plainText) return plainText;
  if (message.richDocument) {
    try {
      return plainTextFromOrvantaDocument(message.richDocument).trim();
    } catch {
      // The document is damaged: the message's other fields may still have a text.
    }
  }
  return firstText(message, 'text', 'caption');
}

/** A message on one line. */
export function compactMessagePreview(message: MessageInput, maxLength = 240): string {
  const line = richMessagePlainFallback(message).replace(/\s+/g, ' ').trim();
  if (line) return line.slice(0, Math.max(1, maxLength));
  const type = typeOf(message);
  return isMediaType(type) ? mediaWords[type].line : 'Message';
}

const imagesIn = (node: OrvantaRichNode): RichImageAttributes[] =>
  node.type === 'inline_image'
    ? [node.attrs as RichImageAttributes]
    : (node.content ?? []).flatMap(imagesIn);

/** The pictures in a message's text. */
export const richImagesOf = ({ richDocument }: MessageInput): RichImageAttributes[] =>
  richDocument ? imagesIn(richDocument as OrvantaRichNode) : [];

export const firstRichImage = (message: MessageInput): RichImageAttributes | null =>
  richImagesOf(message)[0] ?? null;

/** The document of a message that is a single picture, unless only its readers can open that. */
function documentOfImage(message: MessageInput): unknown {
  const address = firstText(message, 'mediaUrl', 'media_url', 'imageUrl', 'image_url');
  if (message.fileKey || typeOf(message) !== 'image' || !/^https?:/i.test(address)) return null;
  const attrs = {
    src: address,
    mediaUrl: address,
    mediaId: firstText(message, 'id'),
    storagePath: firstText(message, 'storagePath', 'storage_path'),
    mimeType: firstText(message, 'mediaMime', 'media_mime') || 'image/jpeg',
    width: 240,
    wrap: 'block',
    align: 'center',
    caption: message.caption,
  };
  return {
    type: 'doc',
    content: [{ type: 'paragraph', content: [{ type: 'inline_image', attrs }] }],
  };
}

/** A copy for the composer, or null where only the message's text can be forwarded. */
export function cloneRichDocumentForForward(message: MessageInput): OrvantaRichDocument | null {
  const document = message.richDocument ?? documentOfImage(message);
  if (!document) return null;
  try {
    return normalizeOrvantaRichDocument(document);
  } catch {
    return null;
  }
}
