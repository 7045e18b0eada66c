import { plainLetters } from '@/base/plainLetters';
import { normalizeContactPhoneIdentity } from './contactRecords';

/** The digits without leading zeros: people write 0803 for +234 803. */
const digitsOf = (text: string): string =>
  /^[\d\s()+-]+$/.test(text) ? text.replace(/\D/g, '').replace(/^0+/, '') : '';

/** Whether the name has all words, in any order, or the number the digits, however they are written. */
export function fitsPerson({ name, phone }: { name: string; phone: string }, typed: string) {
  const text = typed.trim();
  const digits = digitsOf(text);
  const plainName = plainLetters(name);
  return (
    plainLetters(text)
      .split(/\s+/)
      .every((word) => plainName.includes(word)) ||
    (digits !== '' && normalizeContactPhoneIdentity(phone).includes(digits))
  );
}
