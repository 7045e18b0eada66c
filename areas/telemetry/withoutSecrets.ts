/**
 * Parts of error messages that may be private: quoted texts, URLs with parameters, encrypted texts
 * and long numbers.
 */
const quoted = /["“].*["”]|["“].*|\?\S*=\S*|\bOV2\.\S+|\+?\d(?:[ -]?\d){5,}/gs;

const longToken = /[\w+/=-]{24,}/g;
const looksRandom = (word: string) => /\d/.test(word) && /[a-z]/i.test(word);

/**
 * Removes private texts, keys and tokens from an error message. Names in single quotes come from
 * the code and stay.
 */
export const withoutSecrets = (message: string): string =>
  message.replace(longToken, (word) => (looksRandom(word) ? '…' : word)).replace(quoted, '…');

/** Only the stack frames, without the message that engines put above them. */
export function framesOf(stack: string): string {
  const start = stack.search(/^\s+at /m);
  return start < 0 ? withoutSecrets(stack) : stack.slice(start);
}
