/*
 * Checks how links and phone numbers are found in plain chat text, and which texts may be opened
 * as an address. Tables of cases pair a text with its expected result. The last test runs both
 * searches over long repetitive texts, because the patterns could otherwise become slow without a
 * wrong result to show it.
 */
import { chatLinkTarget, splitChatLinks, splitPhoneNumbers } from './links';

/** Links in brackets, so that a case reads like its text. */
const marked = (text: string) =>
  splitChatLinks(text)
    .map((part) => (part.url ? `[${part.text}]` : part.text))
    .join('');

// In the second case the "!" goes first; then two closing brackets stand against one opening, so
// one of them is left outside the link. An address right after "@", "/" or a letter such as "é" is
// part of a word and no link.
test.each([
  ['Look at https://orvanta.example/a?b=c.', 'Look at [https://orvanta.example/a?b=c].'],
  ['(see www.orvanta.example/x(1))!', '(see [www.orvanta.example/x(1)])!'],
  [
    'orvanta.example, or shop.orvanta.example:8080/a',
    '[orvanta.example], or [shop.orvanta.example:8080/a]',
  ],
  ['write to amara@orvanta.example', 'write to amara@orvanta.example'],
  ['éorvanta.example and a/orvanta.example', 'éorvanta.example and a/orvanta.example'],
  ['https://localhost and 3.50 and "x"', 'https://localhost and 3.50 and "x"'],
  ['', ''],
])('finds the links of %j', (text, expected) => {
  expect(marked(text)).toBe(expected);
});

test('a link leads to a web address or nowhere', () => {
  expect(chatLinkTarget(' www.orvanta.example ')).toBe('https://www.orvanta.example');
  expect(chatLinkTarget('HTTP://Orvanta.example')).toBe('HTTP://Orvanta.example');
  // `tel:080` is read as the host "tel", which has no dot, and `javascript:alert(1)` has no valid
  // port. The others fail for being empty, for a dot at the start and for a space.
  for (const text of ['', 'tel:080', 'javascript:alert(1)', 'https://.example.com', 'a b.com']) {
    expect(chatLinkTarget(text)).toBeUndefined();
  }
});

// Numbers have 7 to 15 digits: 13 and 11 pass, while 6 and 16 do not.
test.each([
  ['call +234 (800) 555-0142 now', '+2348005550142'],
  ['0800 555 0177', '08005550177'],
  ['code 482 913', undefined],
  ['1234567890123456', undefined],
])('finds the number to dial in %j', (text, number) => {
  const parts = splitPhoneNumbers(text);
  expect(parts.find((part) => part.number)?.number).toBe(number);
  // Joined again, the parts must give the whole text, so nothing is lost between them.
  expect(parts.map((part) => part.text).join('')).toBe(text);
});

test.each([
  ['letters', 'a'.repeat(100_000)],
  ['parts of a domain', '1.'.repeat(50_000)],
  ['long parts of a domain', `${'1'.repeat(61)}.`.repeat(1600)],
  ['brackets', '1 ('.repeat(33_000)],
])('a long text of %s does not slow the search down', (_, text) => {
  // Only this process counts: the machine may be busy with others.
  const start = process.cpuUsage();
  splitChatLinks(text);
  splitPhoneNumbers(text);
  // The time is in microseconds: one second for both searches together.
  expect(process.cpuUsage(start).user).toBeLessThan(1_000_000);
});
