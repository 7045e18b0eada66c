/** A piece of a text; a link where it has an address. */
export interface ChatLinkPart {
  text: string;
  url?: string;
}

/**
 * The length limits are those of host names. They and the simple pattern for a label keep the search
 * fast in hostile texts: the phone's script engine would try every alternative for each label.
 */
const candidates =
  /(?:https?:\/\/|www\.)[^\s<>"'`]+|(?<![a-z\d])(?:[a-z\d][a-z\d-]{0,62}(?<!-)\.){1,126}[a-z]{2,}(?::\d{2,5})?(?:\/[\w.~:/?#[\]!$&'()*+,;=%@-]*)?/gi;

const isWithinWord = (before: string) =>
  /[\w@/]/.test(before) || before.toLowerCase() !== before.toUpperCase();

/** The address to open for a text such as "orvanta.com", or undefined for any other text. */
export function chatLinkTarget(text: string): string | undefined {
  const trimmed = text.trim();
  if (!trimmed || /[\s<>"'`]/.test(trimmed)) return undefined;
  const address = /^https?:\/\//i.test(trimmed) ? trimmed : `https://${trimmed}`;
  const first = address[address.indexOf('//') + 2] ?? '';
  if (!/\d/.test(first) && first.toLowerCase() === first.toUpperCase()) return undefined;
  try {
    return new URL(address).hostname.includes('.') ? address : undefined;
  } catch {
    return undefined;
  }
}

export const opensPhoneApp = (address: string): boolean => /^(mailto|tel):/i.test(address);

/** Where the words lead that somebody has linked: to the web, to mail or to the dialler. */
export const linkMarkTarget = (href: string): string | undefined =>
  opensPhoneApp(href) ? href : chatLinkTarget(href);

const count = (text: string, character: string) => text.split(character).length - 1;

/** The length without the punctuation of the sentence around the address. */
function addressLength(candidate: string): number {
  let end = candidate.length;
  while (end > 0 && '.,!?;:'.includes(candidate.charAt(end - 1))) end -= 1;
  const address = candidate.slice(0, end);
  let surplus = count(address, ')') - count(address, '(');
  while (surplus > 0 && candidate[end - 1] === ')') {
    end -= 1;
    surplus -= 1;
  }
  return end;
}

/** Splits a text into links and the texts between them. */
export function splitChatLinks(text: string): ChatLinkPart[] {
  const parts: ChatLinkPart[] = [];
  let done = 0;
  const add = (end: number, url?: string) => {
    if (end > done) parts.push({ text: text.slice(done, end), ...(url && { url }) });
    done = end;
  };
  for (const { 0: candidate, index } of text.matchAll(candidates)) {
    if (index > 0 && isWithinWord(text.charAt(index - 1))) continue;
    const length = addressLength(candidate);
    const url = chatLinkTarget(candidate.slice(0, length));
    if (!url) continue;
    add(index);
    add(index + length, url);
  }
  add(text.length);
  return parts.length ? parts : [{ text }];
}

/** A piece of a text; one with a number can be dialled. */
interface PhoneNumberPart {
  text: string;
  number?: string;
}

const possibleNumbers = /\+?\d[\d\s().-]{5,}\d/g;

/** Splits a text into phone numbers and the texts between them. */
export function splitPhoneNumbers(text: string): PhoneNumberPart[] {
  const parts: PhoneNumberPart[] = [];
  let done = 0;
  for (const { 0: found, index } of text.matchAll(possibleNumbers)) {
    const digits = found.replace(/\D/g, '').length;
    if (digits < 7 || digits > 15) continue;
    if (index > done) parts.push({ text: text.slice(done, index) });
    parts.push({ text: found, number: found.replace(/[^\d+]/g, '') });
    done = index + found.length;
  }
  if (done < text.length || !parts.length) parts.push({ text: text.slice(done) });
  return parts;
}
