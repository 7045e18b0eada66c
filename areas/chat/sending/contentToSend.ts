import {
  assertOrvantaRichDocumentSendable,
  createOrvantaRichEnvelope,
  isPlainDocument,
  serializeOrvantaRichEnvelope,
} from '@/areas/richText';
import type { ComposerSnapshot } from '../chat.types';

/** A document may have 5,000 parts, and each line takes two. */
const maxParagraphs = 2000;

/** Makes one paragraph of a plain text with very many lines, such as a pasted list. */
function withFewParagraphs(composed: ComposerSnapshot): ComposerSnapshot {
  const { document, plainText } = composed;
  if (document.content.length <= maxParagraphs || !isPlainDocument(document)) return composed;
  const text = { type: 'text' as const, text: plainText };
  return {
    plainText,
    document: { type: 'doc', content: [{ type: 'paragraph', content: [text] }] },
  };
}

/** What somebody has written, as it goes out. Throws a sentence for them where it is too much. */
export function contentToSend(written: ComposerSnapshot) {
  const { document, plainText } = withFewParagraphs(written);
  assertOrvantaRichDocumentSendable(document);
  const content = createOrvantaRichEnvelope(document, plainText.trim());
  serializeOrvantaRichEnvelope(content);
  return content;
}
