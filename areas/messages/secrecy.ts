import { type Fields, isFields } from '@/base/fields';

/** The fields with a message's text or its file's name, and their values without them. */
const emptyTexts: Fields = {
  text: '',
  plainText: '',
  plain_text: '',
  body: '',
  richText: '',
  rich_text: '',
  caption: '',
  richDocument: null,
  mediaName: '',
  media_name: '',
  originalName: '',
  original_name: '',
  mediaMime: '',
  media_mime: '',
  fileKey: null,
};

/** Stands for the text in pushes, rows and on the lock screen. */
export const sealedPreview = 'New message';

/**
 * Empties the fields with clear text. For everything that leaves the phone beside an encrypted
 * text.
 */
export function withoutTexts(fields: Fields): Fields {
  const kept = { ...fields };
  for (const name in emptyTexts) if (name in kept) kept[name] = emptyTexts[name];
  return kept;
}

/**
 * Removes the quoted text and the sender's name, which this phone's owner may have chosen. Readers
 * find both in the quoted message.
 */
export function withoutQuotedText(quote: unknown): unknown {
  if (!isFields(quote)) return quote;
  const { id, type } = quote;
  return id ? { id, type, text: '', senderName: '' } : null;
}
