/*
 * Turns a contact into vCard text, limited to the fields the caller chose. Each value is trimmed,
 * cut to a length, checked where it has a form to meet, and escaped; the finished lines are then
 * folded and joined. A value that fails its check throws, so the caller gets either a whole file
 * or an error.
 */
import { toUtf8 } from '@/base/bytes/utf8';
import { emailForm, phoneForm } from '../company/details';

export interface BcgVCardContact {
  displayName: string;
  organisation?: string;
  title?: string;
  phones?: string[];
  emails?: string[];
  website?: string;
  address?: string;
  note?: string;
}

export type VCardField = keyof BcgVCardContact;

const clip = (value: unknown, length = 200) =>
  String(value ?? '')
    .trim()
    .slice(0, length);

/**
 * Backslashes go first; later they would double the ones that the other replacements add. The cut
 * at 500 comes before escaping, so the result can be longer than that.
 */
const escape = (value: unknown) =>
  clip(value, 500)
    .replace(/\\/g, '\\\\')
    .replace(/\r\n|\r|\n/g, '\\n')
    .replace(/;/g, '\\;')
    .replace(/,/g, '\\,');

/** Lines that are longer go on in the next one, after a space. */
const maxLineBytes = 74;

function fold(line: string): string {
  const lines: string[] = [];
  let current = '';
  let length = 0;
  // Whole characters: half of one would be unreadable.
  for (const character of line) {
    // The limit is in UTF-8 bytes, not in characters.
    const size = toUtf8(character).length;
    if (length + size > maxLineBytes) {
      lines.push(current);
      current = ' ';
      // The leading space of a continuation counts towards its limit.
      length = 1;
    }
    current += character;
    length += size;
  }
  return [...lines, current].join('\r\n');
}

const website = /^https:\/\/[^\s/#?]+\.[^\s/#?]+(\/\S*)?$/i;
const maxEntries = 5;

function entries(values: string[], pattern: RegExp, complaint: string): string[] {
  // Cut before blanks are dropped, so an empty entry uses up one of the five places.
  const filled = values
    .slice(0, maxEntries)
    .map((value) => clip(value))
    .filter(Boolean);
  // One bad entry refuses the whole list instead of being left out.
  if (!filled.every((value) => pattern.test(value))) throw new Error(complaint);
  return filled.map(escape);
}

function checkedWebsite(value: string): string {
  const address = clip(value, 400);
  if (!website.test(address)) throw new Error('Website must use a valid HTTPS address');
  return escape(address);
}

/** A file for address books, with nothing but the chosen fields. */
export function buildBcgVCard(contact: BcgVCardContact, fields: VCardField[]): string {
  // From here on values are read from chosen, not from contact, so a field that wasn't asked for
  // can't slip in.
  const chosen: Partial<BcgVCardContact> = Object.fromEntries(
    fields.map((field) => [field, contact[field]]),
  );
  const { displayName, organisation, title, phones = [], emails = [], address, note } = chosen;
  if (!clip(displayName)) throw new Error('Select a display name for the contact card.');
  const name = escape(displayName);
  const lines = [
    'BEGIN:VCARD',
    'VERSION:3.0',
    'PRODID:-//Orvanta//BCG Contact Card//EN',
    `FN:${name}`,
    `N:;${name};;;`,
    organisation && `ORG:${escape(organisation)}`,
    title && `TITLE:${escape(title)}`,
    ...entries(phones, phoneForm, 'Invalid phone number').map(
      (one) => `TEL;TYPE=WORK,VOICE:${one}`,
    ),
    ...entries(emails, emailForm, 'Invalid email address').map(
      (one) => `EMAIL;TYPE=INTERNET,WORK:${one}`,
    ),
    chosen.website && `URL:${checkedWebsite(chosen.website)}`,
    address && `ADR;TYPE=WORK:;;${escape(address)};;;;`,
    note && `NOTE:${escape(note)}`,
    'END:VCARD',
  ];
  // Fields without a value are falsy and vanish here. The others each end in a line break, the
  // last one included.
  return lines.flatMap((line) => (line ? `${fold(line)}\r\n` : [])).join('');
}
