/*
 * Checks how a message is wrapped for sending and read again, and which documents are fit to be
 * sent. The tests cover the written text to the letter, the choice of the plain text, the refusal
 * of foreign or overlong input, and the limits on nodes, depth, characters and total size. Several
 * of them sit exactly on a limit and one step beyond it, so changing a limit means changing the
 * numbers here.
 */
import { EMPTY_ORVANTA_RICH_DOCUMENT, normalizeOrvantaRichDocument } from './document/document';
import type { OrvantaRichDocument } from './document/records';
import {
  assertOrvantaRichDocumentSendable,
  hasRenderableOrvantaRichContent,
} from './document/sendCheck';
import {
  createOrvantaRichEnvelope,
  parseOrvantaRichEnvelope,
  serializeOrvantaRichEnvelope,
} from './envelope';

const documentOf = (...content: unknown[]) =>
  normalizeOrvantaRichDocument({ type: 'doc', content }, { allowLocalMedia: true });
const text = (words: string) => ({ type: 'text', text: words });
const table = { type: 'table', content: [{ type: 'table_cell', content: [text('cell')] }] };

test('a message comes out of its envelope as it went in', () => {
  const document = documentOf({ type: 'paragraph', content: [text('Grüße 😀')] });
  const written = serializeOrvantaRichEnvelope({ document, plainText: 'Grüße 😀' });
  // Compared as a string, so the order of the fields is fixed as well.
  expect(written).toBe(
    '{"contentType":"rich_document","contentVersion":1,"schemaVersion":1,"featureVersion":1,' +
      '"document":{"type":"doc","content":[{"type":"paragraph","content":' +
      '[{"type":"text","text":"Grüße 😀"}]}]},"plainText":"Grüße 😀"}',
  );
  expect(parseOrvantaRichEnvelope(written)).toEqual(
    createOrvantaRichEnvelope(document, 'Grüße 😀'),
  );
});

test('the plain text is the given one, except for tables', () => {
  const words = documentOf(text('words'));
  // Gives four plain texts to two documents. Undefined and null fall back to the text of the
  // document, but '' is a given text and stays empty. With a table the given text is ignored in
  // all four cases.
  const given = [undefined, null, '', 'other'].map((plainText) =>
    [words, documentOf(table)].map((document) => createOrvantaRichEnvelope(document, plainText)),
  );
  expect(given.map(([plain, tabled]) => [plain?.plainText, tabled?.plainText])).toEqual([
    ['words', 'cell'],
    ['words', 'cell'],
    ['', 'cell'],
    ['other', 'cell'],
  ]);
});

test('other texts than envelopes of this version are none', () => {
  // The versions are a string and a boolean on purpose: both are read as the number 1 and
  // accepted.
  const envelope = { contentType: 'rich_document', contentVersion: '1', schemaVersion: true };
  const parse = (fields: object) =>
    parseOrvantaRichEnvelope(JSON.stringify({ ...envelope, ...fields }));
  // The feature version is not compared. The 7 is replaced by this app's own 1, and the absent
  // document becomes the empty one.
  expect(parse({ featureVersion: 7, plainText: 'words' })).toMatchObject({
    featureVersion: 1,
    document: EMPTY_ORVANTA_RICH_DOCUMENT,
    plainText: 'words',
  });
  expect(parse({ schemaVersion: 2 })).toBeNull();
  expect(parse({ contentType: 'text' })).toBeNull();
  // The versions fit here; it is the root that is not a `doc`, and the failure over it ends as
  // null.
  expect(parse({ document: { type: 'paragraph' } })).toBeNull();
  for (const other of [null, '', '{"contentType"', 'null']) {
    expect(parseOrvantaRichEnvelope(other)).toBeNull();
  }
  // JSON allows spaces at its end, so the padding changes the length and nothing else. Exactly
  // 500,000 characters are read; with one more the text is refused before it is parsed.
  const longest = JSON.stringify(envelope).padEnd(500_000);
  expect(parseOrvantaRichEnvelope(longest)).not.toBeNull();
  expect(parseOrvantaRichEnvelope(`${longest} `)).toBeNull();
});

test('what was written is not cut, but refused with the reason where it is too much', () => {
  // Builds list items nested to the given number of levels; the innermost one is empty.
  const chain = (levels: number): unknown => ({
    type: 'list_item',
    content: levels > 1 ? [chain(levels - 1)] : [],
  });
  // Turns the thrown error into its message, so that passing and failing cases read alike.
  const reasonOf = (document: OrvantaRichDocument | null) => {
    try {
      assertOrvantaRichDocumentSendable(document);
      return 'none';
    } catch (error) {
      return (error as Error).message;
    }
  };
  const breaks = Array(5000).fill({ type: 'hard_break' });
  expect(reasonOf(null)).toBe('Invalid rich-text document.');
  // 4,999 breaks pass and 5,000 do not.
  expect(reasonOf(documentOf(...breaks.slice(1)))).toBe('none');
  expect(reasonOf(documentOf(...breaks))).toMatch('maximum 5,000 nodes');
  // The greatest depth and the greatest length at once: 24 levels and 100,000 characters still
  // pass.
  expect(reasonOf(documentOf(chain(24), text('a'.repeat(100_000))))).toBe('none');
  // The last of a node's children is looked at first.
  expect(reasonOf(documentOf(text('a'.repeat(100_001)), chain(25)))).toMatch('nested too deeply');
  // The same two excesses with their places swapped. The text is now last, so its length is
  // noticed before the depth of the chain.
  expect(reasonOf(documentOf(chain(25), text('a'.repeat(100_001))))).toMatch(
    'exceeds 100,000 characters',
  );

  // The alternative texts alone make 1,000 × 500 = 500,000 characters, and the JSON around them
  // exceeds the limit. The number of nodes is well below its own.
  const picture = { type: 'inline_image', attrs: { src: 'https:', alt: 'a'.repeat(500) } };
  const document = documentOf(...Array(1000).fill(picture));
  expect(() => serializeOrvantaRichEnvelope({ document })).toThrow('secure transport size limit');
});

test('a message needs something to see', () => {
  const isSeen = (...content: unknown[]) => hasRenderableOrvantaRichContent(documentOf(...content));
  // Blank text and a line break show nothing, whereas a table counts even without cells and a page
  // break counts by itself.
  expect(isSeen({ type: 'list_item', content: [text(' \n'), { type: 'hard_break' }] })).toBe(false);
  expect(isSeen({ type: 'list_item', content: [text(' a')] })).toBe(true);
  expect(isSeen({ type: 'list_item', content: [{ type: 'table' }] })).toBe(true);
  expect(isSeen({ type: 'page_break' })).toBe(true);
  expect(hasRenderableOrvantaRichContent(null)).toBe(false);
});
