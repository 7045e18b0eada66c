/*
 * Pins down the exact text of a contact file: which fields get in, how they are escaped, where
 * long lines break and which input is refused. The results are compared line by line, so the order
 * of the fields in the file is fixed here too.
 */
import { type BcgVCardContact, buildBcgVCard, type VCardField } from './vCard';

const linesOf = (contact: BcgVCardContact, ...fields: VCardField[]) =>
  buildBcgVCard(contact, ['displayName', ...fields]).split('\r\n');

test('a contact file holds what was chosen, and nothing else', () => {
  // Of the six phones, the sixth is beyond the limit of five and the empty one is skipped, which
  // leaves four. The blank organisation still yields a bare ORG line, while the note stays out
  // because it isn't among the fields.
  const contact = {
    displayName: 'Okafor, Ngọzi; "N\\O"\nSir',
    organisation: ' ',
    phones: ['+234 803 555 0101', '', '0803 555', '(01) 555-0101', '555 0102', '555 0103'],
    emails: ['ngozi@okafor.example'],
    website: 'HTTPS://okafor.example/shop',
    note: 'Private',
  };
  const name = 'Okafor\\, Ngọzi\\; "N\\\\O"\\nSir';
  // The title is chosen but has no value, so no TITLE line is expected.
  const fields: VCardField[] = ['organisation', 'title', 'phones', 'emails', 'website'];
  expect(linesOf(contact, ...fields)).toEqual([
    'BEGIN:VCARD',
    'VERSION:3.0',
    'PRODID:-//Orvanta//BCG Contact Card//EN',
    `FN:${name}`,
    `N:;${name};;;`,
    'ORG:',
    'TEL;TYPE=WORK,VOICE:+234 803 555 0101',
    'TEL;TYPE=WORK,VOICE:0803 555',
    'TEL;TYPE=WORK,VOICE:(01) 555-0101',
    'TEL;TYPE=WORK,VOICE:555 0102',
    'EMAIL;TYPE=INTERNET,WORK:ngozi@okafor.example',
    'URL:HTTPS://okafor.example/shop',
    'END:VCARD',
    '',
  ]);
});

test('long lines are folded between characters', () => {
  // The sign takes three bytes: "FN:" and 23 of them make 72, and one more would pass 74. A
  // continuation has its space and 24 signs, 73 bytes, which leaves 13.
  const [first = '', second = '', third = ''] = linesOf({ displayName: '€'.repeat(60) }).slice(3);
  expect([first, second, third]).toEqual([
    `FN:${'€'.repeat(23)}`,
    ` ${'€'.repeat(24)}`,
    ` ${'€'.repeat(13)}`,
  ]);
  // "FN:" and 71 letters fill the 74 bytes; the other 29 follow after a space, hence 30.
  const letters = linesOf({ displayName: 'a'.repeat(100) }).slice(3, 5);
  expect(letters.map((line) => line.length)).toEqual([74, 30]);
});

test.each<[Partial<BcgVCardContact>, string]>([
  [{ displayName: ' ' }, 'Select a display name for the contact card.'],
  [{ phones: ['+234 803 555 0101', '555010'] }, 'Invalid phone number'],
  [{ emails: ['ngozi@okafor'] }, 'Invalid email address'],
  [{ website: 'http://okafor.example' }, 'Website must use a valid HTTPS address'],
  [{ website: ' ' }, 'Website must use a valid HTTPS address'],
])('%j is refused', (contact, complaint) => {
  const fields = ['displayName', ...Object.keys(contact)] as VCardField[];
  expect(() => buildBcgVCard({ displayName: 'Ngozi', ...contact }, fields)).toThrow(complaint);
});
