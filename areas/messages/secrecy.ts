import { type Fields, isFields } from '@/base/fields';

/** The names under which a message's own words are kept, and what remains of them in a row. */
const noWords: Fields = {
  text: '',
  plainText: '',
  plain_text: '',
  body: '',
  richText: '',
  rich_text: '',
  caption: '',
  richDocument: null,
};

/** What a push, a row or a locked screen says of a message whose words it must not know. */
export const sealedPreview = 'New message';

/** What leaves the phone beside a cipher text: the same fields without the words. */
export function withoutWords(fields: Fields): Fields {
  const kept = { ...fields };
  for (const name in noWords) if (name in kept) kept[name] = noWords[name];
  return kept;
}

/**
 * A quote without its words and without the name that this phone's owner gave the person. Readers
 * find both in the message that it names.
 */
export function withoutQuotedWords(quote: unknown): unknown {
  if (!isFields(quote)) return quote;
  const { id, type } = quote;
  return id ? { id, type, text: '', senderName: '' } : null;
}
