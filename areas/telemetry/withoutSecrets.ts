/** What an error may quote: words that people wrote, addresses with values, ciphers, long numbers. */
const quoted = /["“].*["”]|["“].*|\?\S*=\S*|\bOV2\.\S+|\+?\d(?:[ -]?\d){5,}/gs;

const longWord = /[\w+/=-]{24,}/g;
const looksDrawn = (word: string) => /\d/.test(word) && /[a-z]/i.test(word);

/**
 * The message of an error, as it may leave the phone: without texts, keys and tokens. Names from
 * the code stand in single quotes and stay.
 */
export const withoutSecrets = (message: string): string =>
  message.replace(longWord, (word) => (looksDrawn(word) ? '…' : word)).replace(quoted, '…');

/** Only the places in the code: engines repeat the message above them. */
export function framesOf(stack: string): string {
  const start = stack.search(/^\s+at /m);
  return start < 0 ? withoutSecrets(stack) : stack.slice(start);
}
