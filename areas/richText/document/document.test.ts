/*
 * Checks the normalizer and the plain text with small documents built by the helpers below. The
 * helpers wrap one node in a root, normalize it and return what is left of the node, its
 * attributes or its first mark, so the tables of cases need only state what goes in and what
 * stays. The tests go on to the limits that hold for a whole document.
 */
import type { RichNode } from '@/areas/messages/records';
import { EMPTY_ORVANTA_RICH_DOCUMENT, normalizeOrvantaRichDocument } from './document';
import { plainTextFromOrvantaDocument } from './plainText';

const doc = (...content: unknown[]) => ({ type: 'doc', content });
const paragraph = (...content: unknown[]) => ({ type: 'paragraph', content });
const text = (words: string) => ({ type: 'text', text: words });

/**
 * If the node is dropped, the root gets an empty paragraph instead, so this returns that paragraph
 * and not undefined.
 */
const normalized = (node: unknown, allowLocalMedia = false) =>
  normalizeOrvantaRichDocument(doc(node), { allowLocalMedia }).content[0];

/**
 * Undefined therefore means either that no attribute was kept or that the whole node was dropped.
 */
const attributesOf = (type: string, attrs: object, allowLocalMedia = false) =>
  normalized({ type, attrs }, allowLocalMedia)?.attrs;

const markOf = (type: string, attrs: object) =>
  normalized({ ...text('word'), marks: [{ type, attrs }] })?.marks?.[0];

test('only a document without a document at its root is refused', () => {
  expect(normalizeOrvantaRichDocument(undefined)).toEqual(EMPTY_ORVANTA_RICH_DOCUMENT);
  expect(normalizeOrvantaRichDocument({ type: 'doc' })).toEqual(EMPTY_ORVANTA_RICH_DOCUMENT);
  // A plain object would find an inherited member under "constructor"; the map of rules finds
  // nothing, so that root is refused like the others.
  for (const root of [{ type: 'paragraph' }, { type: 'constructor' }, {}, 'doc', []]) {
    expect(() => normalizeOrvantaRichDocument(root)).toThrow('Invalid Orvanta rich document');
  }
});

test('what the format does not know is left out, in any nesting', () => {
  // An unknown node takes its content with it, while a known one loses only its unknown fields.
  // The cell stays without a row around it, as nesting isn't checked, and a hard break is returned
  // before its attributes and content are read.
  const document = doc(
    { type: 'widget', content: [text('lost')] },
    { type: 'table_cell', marks: [{ type: 'bold' }], onclick: 'x', content: [text('kept')] },
    { type: 'hard_break', attrs: { level: 1 }, content: [text('lost')] },
    { ...text('word'), marks: [null, { type: 'toString' }, { type: 'bold', attrs: { a: 1 } }] },
    { ...text('word'), marks: [] },
    { type: 'text', text: { toString: 1, valueOf: 1 }, marks: [{ type: 'blink' }] },
    null,
  );
  // An empty list of marks is left out, but a list whose marks all fall away stays as []. The
  // object given as text can't be made into a string, so its text is empty.
  expect(normalizeOrvantaRichDocument(document).content).toEqual([
    { type: 'table_cell', content: [text('kept')] },
    { type: 'hard_break' },
    { ...text('word'), marks: [{ type: 'bold' }] },
    text('word'),
    { ...text(''), marks: [] },
  ]);
});

// Null counts as 0 and is raised to the minimum, so a level of null gives 1, while a missing one
// gives the default 2. Fractions within the range stay as they are.
test.each([
  ['heading', {}, { level: 2 }],
  ['heading', { level: null }, { level: 1 }],
  ['heading', { level: ' 0x3 ' }, { level: 3 }],
  ['heading', { level: 9, textAlign: '', align: 'center' }, { level: 6, textAlign: 'center' }],
  ['heading', { level: 2.5, textAlign: 'top', align: 'left' }, { level: 2.5 }],
  ['paragraph', { level: 2, indent: 0, paragraphSpacing: 'none' }, undefined],
  [
    'paragraph',
    { indent: '1.5', paragraphSpacingAfter: 99 },
    { indent: 1.5, paragraphSpacingAfter: 48 },
  ],
  ['list_item', { indent: 2 }, undefined],
  ['table_cell', { colspan: 1, minHeight: null }, { minHeight: 28 }],
  ['table_cell', { colspan: 20, rowspan: true, minHeight: 'auto' }, { colspan: 8 }],
  ['table_header', { colwidth: [100, null, 'x', 2000] }, { colwidth: [100, 24, 1000] }],
  ['table_header', { colwidth: [], borderStyle: 'groove' }, { colwidth: [] }],
  [
    'table_cell',
    { backgroundColor: '#AABBCCDD', borderColor: '#12' },
    { backgroundColor: '#AABBCCDD' },
  ],
])('%s with %j keeps %j', (type, incoming, kept) => {
  expect(attributesOf(type, incoming)).toEqual(kept);
});

// Null as the last value means that the mark is dropped. The long link shows where addresses are
// cut: "https:" has 6 characters, and 4,090 more make 4,096.
test.each([
  ['font_size', { value: 'abc' }, { value: '14px' }],
  ['font_size', { value: 100 }, { value: '72px' }],
  ['font_size', { value: ' 9.5pt' }, { value: '9.5px' }],
  ['line_height', { value: '150%' }, { value: '1.2' }],
  ['line_height', { value: 2.5 }, { value: '2.5' }],
  ['line_height', { value: '' }, { value: '0.8' }],
  ['font_family', { fontId: 'orvanta_serif' }, { fontId: 'orvanta_serif' }],
  ['font_family', { fontId: 'Lora' }, null],
  ['text_color', { color: '#ABC' }, { color: '#ABC' }],
  ['highlight', { color: 'red' }, null],
  ['link', { href: ' HTTPS://a.b ', target: 'x' }, { href: 'HTTPS://a.b' }],
  ['link', { href: `https:${'a'.repeat(5000)}` }, { href: `https:${'a'.repeat(4090)}` }],
  ['link', { href: 'ftp://a.b' }, null],
  ['link', { href: 'javascript:alert(1)' }, null],
  ['link', { href: 'file:///secret' }, null],
])('a mark %s with %j keeps %j', (type, incoming, attrs) => {
  expect(markOf(type, incoming)).toEqual(attrs ? { type, attrs } : undefined);
});

test('a picture leaves the phone only with an address that others can open', () => {
  const data = 'data:image/png;base64,AAAA';
  const web = 'https://a.b/c.png';
  // Gives src and mediaUrl as a pair, or undefined if the picture was dropped.
  const addresses = (attrs: object, allowsLocal: boolean) => {
    const kept = attributesOf('inline_image', attrs, allowsLocal);
    return kept && [kept.src, kept.mediaUrl];
  };
  expect(addresses({ src: 'file:///a.png' }, true)).toEqual(['file:///a.png', '']);
  expect(addresses({ src: 'file:///a.png' }, false)).toBeUndefined();
  expect(addresses({ src: data, mediaUrl: web }, true)).toEqual([data, web]);
  // Data isn't allowed in a document that leaves the phone, so the shared address takes the place
  // of src as well.
  expect(addresses({ src: data, media_url: web }, false)).toEqual([web, web]);
  expect(addresses({ src: web, mediaUrl: 'file:///a' }, false)).toEqual([web, web]);
  // Exactly at the limit the data stays whole; one character more drops the picture, since cut
  // data would no longer be the same image.
  expect(addresses({ src: data.padEnd(17_000_000, 'A') }, true)?.[0]).toHaveLength(17_000_000);
  expect(addresses({ src: data.padEnd(17_000_001, 'A') }, true)).toBeUndefined();
  // Compared as entries, which also fixes their order. An empty width counts as 0 and is raised to
  // 48 instead of taking the default of 180.
  expect(
    Object.entries(attributesOf('inline_image', { src: web, width: '', height: '9' }) ?? {}),
  ).toEqual([
    ['src', web],
    ['mediaUrl', web],
    ['mediaId', null],
    ['storagePath', null],
    ['mimeType', 'application/octet-stream'],
    ['encrypted', false],
    ['width', 48],
    ['height', 32],
    ['wrap', 'inline'],
    ['align', 'left'],
    ['caption', ''],
    ['alt', ''],
    ['title', ''],
  ]);
});

test('a document has so many levels, nodes and characters', () => {
  const depthOf = (node?: RichNode): number => (node ? 1 + depthOf(node.content?.[0]) : 0);
  let chain: RichNode = { type: 'list_item' };
  // The chain has 31 items below the root. The root is at depth 0 and the last depth allowed is
  // 24, which makes 25 levels.
  for (let level = 0; level < 30; level += 1) chain = { type: 'list_item', content: [chain] };
  expect(depthOf(normalizeOrvantaRichDocument(doc(chain)))).toBe(25);

  // Unknown nodes count towards the limit too. Beside the root, 5,000 of the 6,000 are read, and
  // every second one of those is a text: 2,500 remain.
  const many = Array.from({ length: 6000 }, (_, index) => ({
    type: index % 2 ? 'text' : 'widget',
  }));
  expect(normalizeOrvantaRichDocument(doc(...many)).content).toHaveLength(2500);

  // The first text leaves room for one character. The emoji has a length of two, so only its first
  // half fits; "b" gets no room, but its node stays with an empty text.
  const words = [paragraph(text('a'.repeat(99_999))), text('😀'), text('b')];
  const [, cut, last] = normalizeOrvantaRichDocument(doc(...words)).content;
  expect([cut?.text, last?.text]).toEqual(['\uD83D', '']);
});

const row = (...cells: string[]) => ({
  type: 'table_row',
  content: cells.map((cell) => ({ type: 'table_cell', content: [paragraph(text(cell))] })),
});
const item = (words: string) => ({ type: 'list_item', content: [paragraph(text(words))] });

// The expected text comes first, then the content that gives it. Three empty paragraphs between
// two others still make a single blank line, and a picture is represented by its caption.
test.each([
  ['a\nb', [paragraph(text('a')), paragraph(text('b'))]],
  ['q\n', [{ type: 'blockquote', content: [paragraph(text('q'))] }]],
  ['one\n\ntwo\n', [{ type: 'bullet_list', content: [item('one'), item('two')] }]],
  [
    'h1\th2\nx\ty\nafter',
    [{ type: 'table', content: [row('h1', 'h2'), row('x', 'y')] }, paragraph(text('after'))],
  ],
  ['a\n\nb', [paragraph(text('a')), paragraph(), paragraph(), paragraph(), paragraph(text('b'))]],
  [
    'a\nsea',
    [
      paragraph(
        text('a'),
        { type: 'hard_break' },
        { type: 'inline_image', attrs: { caption: 'sea' } },
      ),
    ],
  ],
])('the plain text is %j', (expected, content) => {
  // Cast and not normalized: the picture with only a caption has no address and would be dropped.
  expect(plainTextFromOrvantaDocument(doc(...content) as RichNode)).toBe(expected);
});
