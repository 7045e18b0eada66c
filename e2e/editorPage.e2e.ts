/*
 * Checks the editor page in a real browser, hosted as an app would host it: the HTML sits in a
 * sandboxed frame, commands go in as JSON over `postMessage`, and what comes back gathers in an
 * array on the outer window. `beforeEach` builds a new frame and waits until it reports that it is
 * ready. After that, `ask` sends a command and waits for the response with the same id, and `show`
 * and `shown` use it to set and read the document. Browser, page and the list of requests are
 * shared, so the tests depend on running one after another.
 */
import assert from 'node:assert/strict';
import { after, before, beforeEach, test } from 'node:test';
import type { Browser, Page } from 'playwright-core';

import { ORVANTA_RICH_EDITOR_HTML } from '../areas/richText/editorPage/html';
import { launchBrowser } from './phone';

let browser: Browser;
let page: Page;
/**
 * Grows over the whole run, because the listener is attached once in `before`. A test that wants
 * to judge its own requests has to empty the list first.
 */
const requests: string[] = [];

before(async () => {
  browser = await launchBrowser();
  const context = await browser.newContext();
  page = await context.newPage();
  page.on('request', (request) => requests.push(request.url()));
});
after(() => browser.close());

interface Message {
  type: string;
  id?: string;
  ok?: boolean;
  result?: unknown;
  state?: Record<string, unknown>;
  dataUri?: string;
}

const editor = () => page.frameLocator('iframe').locator('.ProseMirror');

beforeEach(async () => {
  // Leaving for a blank page drops the previous frame, its listener and its messages, so an old
  // `ready` cannot be taken for the new one.
  await page.goto('about:blank');
  await page.evaluate((html) => {
    const messages: unknown[] = [];
    // The listener has to be in place before the frame is appended, or an early `ready` could be
    // missed and the wait below would time out.
    window.addEventListener('message', ({ data }) => messages.push(JSON.parse(data)));
    const frame = document.createElement('iframe');
    // With scripts as the only permission, the frame has an opaque origin. The outer page cannot
    // reach into its document, which leaves messages as the way in and out, while Playwright's
    // locators still work there.
    frame.sandbox.add('allow-scripts');
    frame.srcdoc = html;
    document.body.append(frame);
    // Functions given to `evaluate` run in the browser and cannot see variables of the test or of
    // one another, so the array is hung on the window for later calls.
    Object.assign(window, { messages });
  }, ORVANTA_RICH_EDITOR_HTML);
  await received('ready');
});

/** The latest message of a type, as soon as there is one that fits. */
async function received(type: string, id?: string): Promise<Message> {
  // A message found is truthy and ends the wait; `undefined` makes Playwright look again until its
  // timeout. Without an id, a message that came long before the call also fits, so a caller who
  // needs a new one must empty the array first.
  const found = await page.waitForFunction(
    ([wanted, answered]) =>
      (window as unknown as { messages: Message[] }).messages.findLast(
        (message) => message.type === wanted && (!answered || message.id === answered),
      ),
    [type, id] as const,
  );
  return (await found.jsonValue()) as Message;
}

/**
 * Never set back between tests, so each id, from `rn-req-1` on, is used once in a run and a
 * response can be matched to its command.
 */
let asked = 0;

async function ask(command: string, payload: object = {}): Promise<unknown> {
  asked += 1;
  const id = `rn-req-${asked}`;
  const text = JSON.stringify({ type: 'command', id, command, payload });
  // The target is `*` because an opaque origin cannot be named. If the frame is missing, nothing
  // is sent and the wait for the response runs into its timeout.
  await page.evaluate((message) => window.frames[0]?.postMessage(message, '*'), text);
  const { ok, result } = await received('response', id);
  assert.ok(ok, command);
  return result;
}

/** What somebody has copied elsewhere, by its types. */
const paste = (copied: Record<string, string>) =>
  editor().evaluate((field, contents) => {
    // A paste event made by a script does not trigger the browser's own pasting, so whatever
    // changes afterwards was done by the editor's handler. Pictures have to be added as files,
    // whereas `setData` takes text such as `text/plain` or `text/html`.
    const clipboardData = new DataTransfer();
    for (const [type, content] of Object.entries(contents)) {
      if (type.startsWith('image/')) clipboardData.items.add(new File([content], 'a', { type }));
      else clipboardData.setData(type, content);
    }
    field.dispatchEvent(
      new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }),
    );
  }, copied);

/** The browser tells the editor a moment after the key where the caret is now. */
async function moveCaret(key: string): Promise<void> {
  await page.evaluate(() => {
    // Emptied in place, since the listener goes on pushing into this same array. A `selection`
    // message left from before would otherwise end the wait before the key has had its effect.
    (window as unknown as { messages: Message[] }).messages.length = 0;
  });
  await page.keyboard.press(key);
  await received('selection');
}

/**
 * Without marks, `marks.length && …` yields 0, and spreading 0 adds no key. That matters because
 * the strict comparison tells a missing `marks` from an empty list. `paragraph` does the same with
 * `content`.
 */
const text = (words: string, ...marks: object[]) => ({
  type: 'text',
  text: words,
  ...(marks.length && { marks }),
});
const paragraph = (...content: object[]) => ({
  type: 'paragraph',
  ...(content.length && { content }),
});
/**
 * Empty words give a paragraph without any text node, as ProseMirror does not allow empty ones.
 */
const cell = (type: string, words: string, attrs?: object) => ({
  type,
  ...(attrs && { attrs }),
  content: [paragraph(...(words ? [text(words)] : []))],
});

const show = (...content: object[]) => ask('setContent', { document: { type: 'doc', content } });
const shown = async () => {
  const { document } = (await ask('getDocument')) as { document: { content: unknown[] } };
  return document.content;
};

const image = {
  src: 'data:image/png;base64,AAAA',
  mediaUrl: 'https://a.example/a.ovm',
  mediaId: 'a',
  storagePath: 'chat/a',
  mimeType: 'image/png',
  encrypted: true,
  width: 200,
  height: 100,
  wrap: 'right',
  align: 'left',
  caption: 'Sea',
  alt: 'Water',
  title: 'Lagos',
};

test('a document comes back as it was given, with everything that one can hold', async () => {
  const looks = { textAlign: 'center', indent: 2, paragraphSpacingBefore: 8 };
  // The spans have to add up to a regular grid: the first row has 2 + 1 = 3 columns, and the
  // second needs just two cells because `tall` reaches down into its third column.
  const document = [
    { type: 'heading', attrs: { level: 4, ...looks }, content: [text('Title')] },
    {
      type: 'blockquote',
      attrs: { paragraphSpacing: 4, paragraphSpacingAfter: 12 },
      content: [paragraph(text('quoted'), { type: 'hardBreak' }, text('twice'))],
    },
    { type: 'codeBlock', content: [text('a = 1')] },
    {
      type: 'orderedList',
      content: [
        {
          type: 'listItem',
          content: [
            paragraph(text('one')),
            { type: 'bulletList', content: [{ type: 'listItem', content: [paragraph()] }] },
          ],
        },
      ],
    },
    { type: 'horizontalRule' },
    { type: 'pageBreak' },
    {
      type: 'table',
      content: [
        {
          type: 'tableRow',
          content: [
            cell('tableHeader', 'wide', { colspan: 2, colwidth: [100, 120] }),
            cell('tableCell', 'tall', { rowspan: 2, backgroundColor: '#E8F8F4' }),
          ],
        },
        {
          type: 'tableRow',
          content: [
            cell('tableCell', 'a', { borderColor: '#087F8C', borderStyle: 'dashed' }),
            cell('tableCell', '', { minHeight: 56 }),
          ],
        },
      ],
    },
    paragraph(
      text('bold', { type: 'bold' }, { type: 'italic' }, { type: 'underline' }),
      text('x', { type: 'superscript' }),
      { type: 'orvantaImage', attrs: image },
      text('styled', {
        type: 'textStyle',
        attrs: { fontFamily: 'Open Sans', fontSize: '18px', color: '#DC2626', lineHeight: '1.5' },
      }),
      text('marked', { type: 'highlight', attrs: { color: '#FFF59D' } }),
      text('linked', { type: 'link', attrs: { href: 'https://a.example' } }),
    ),
  ];
  // Nobody can write what the document would replace.
  assert.ok(await editor().isHidden());
  await show(...document);
  // The editor was hidden until this first `setContent`, so the order of these checks around
  // `show` matters.
  assert.ok(await editor().isVisible());
  // The strict comparison also fails on defaults that the editor adds: the `tall` cell must come
  // back without a `colspan`, and 18px or a width of 100 must keep its type.
  assert.deepEqual(await shown(), document);
});

test('a document from outside loses no words, loads nothing and runs nothing', async () => {
  requests.length = 0;
  // Put into HTML unescaped, this would close an attribute, request a picture and set the title to
  // 1; the link further down would set it to 2. The requests and the title checked at the end
  // would reveal either.
  const code = '"><img src="https://evil.example/a.png" onerror="document.title=1">';
  // Bare text, a cell without a table and an empty text node do not fit where they stand, yet
  // `ask` insists that the command succeeds.
  await show(
    text('alone'),
    cell('tableCell', 'without a table'),
    { type: 'orvantaImage', attrs: { ...image, src: 'https://evil.example/b.png', alt: code } },
    paragraph(
      text(''),
      text(code, { type: 'link', attrs: { href: 'javascript:document.title=2' } }),
      text('styled', {
        type: 'textStyle',
        attrs: { color: `red;background:url(https://evil.example)` },
      }),
    ),
  );
  const all = await editor().innerText();
  for (const words of ['alone', 'without a table', code]) assert.ok(all.includes(words), words);
  // The links are clicked by script inside the frame, so an address that had been kept would be
  // followed before the checks below.
  await editor()
    .locator('a')
    .evaluateAll((links) => links.forEach((link) => (link as HTMLElement).click()));
  assert.deepEqual(requests, []);
  // `evaluate` on a locator runs in the locator's own frame, so this reads the title of the
  // editor's document and not that of the outer page.
  assert.equal(await editor().evaluate(() => document.title), '');
});

interface CommandCase {
  name: string;
  run: [command: string, payload?: object][];
  expected: object[];
  from?: object[];
}

const row = (type: string, ...words: string[]) => ({
  type: 'tableRow',
  content: words.map((each) => cell(type, each)),
});
const table = (...rows: object[]) => ({ type: 'table', content: rows });
/**
 * In the case with rows and columns, the caret starts in `d` and goes back to `c`. A row is added
 * above `c d`, then a column after the first, and deleting the caret's row removes `c`, the new
 * cell and `d`. What stays is `a`, empty, `b` above three empty cells.
 */
const twoByTwo = table(row('tableCell', 'a', 'b'), row('tableCell', 'c', 'd'));
const style = (attrs: object) => ({ type: 'textStyle', attrs });
/**
 * The cast keeps this a tuple, as `run` asks for; otherwise it would be inferred as `string[]`.
 */
const all = ['selectAll'] as [string];

/**
 * After `show`, the caret stands at the end of the text, which is why inserted words follow `one
 * two` unless a case selects everything first. Commands build on each other: indenting twice and
 * outdenting once leaves 1. In the replacing case, the first match becomes `2 piece` and no longer
 * contains `two-`, so the second command changes just the two that remain.
 */
const cases: CommandCase[] = [
  {
    name: 'marks go on and off, and only one of the two scripts stays',
    run: [
      all,
      ['toggleBold'],
      ['toggleStrike'],
      ['toggleStrike'],
      ['toggleSuperscript'],
      ['toggleSubscript'],
    ],
    expected: [paragraph(text('one two', { type: 'bold' }, { type: 'subscript' }))],
  },
  {
    name: 'looks of words add up',
    run: [
      all,
      ['setFontFamily', { fontFamily: 'Lora' }],
      ['setFontSize', { fontSize: '20px' }],
      ['setColor', { color: '#DC2626' }],
      ['setLineHeight', { lineHeight: '2' }],
    ],
    expected: [
      paragraph(
        text(
          'one two',
          style({ fontFamily: 'Lora', fontSize: '20px', color: '#DC2626', lineHeight: '2' }),
        ),
      ),
    ],
  },
  {
    name: 'everything can be cleared',
    run: [
      all,
      ['toggleHighlight', { color: '#FFF59D' }],
      ['setLink', { href: 'https://a.example' }],
      ['toggleBulletList'],
      ['clearFormatting'],
    ],
    // The free line below the list has become one of the text's own.
    expected: [paragraph(text('one two')), paragraph()],
  },
  {
    name: 'an address is written out where no words are chosen',
    run: [
      ['toggleBold'],
      ['setLink', { href: 'mailto:a@b.example' }],
      ['insertPlainText', { text: '!' }],
    ],
    expected: [
      paragraph(
        text('one two'),
        text(
          'a@b.example',
          { type: 'link', attrs: { href: 'mailto:a@b.example' } },
          { type: 'bold' },
        ),
        text('!', { type: 'bold' }),
      ),
    ],
  },
  {
    name: 'named styles replace each other',
    run: [
      all,
      ['applyNamedStyle', { style: 'title' }],
      ['applyNamedStyle', { style: 'quote' }],
      ['applyNamedStyle', { style: 'heading2' }],
    ],
    expected: [{ type: 'heading', attrs: { level: 2 }, content: [text('one two')] }],
  },
  {
    name: 'paragraphs are aligned, indented and set apart',
    run: [
      ['setTextAlign', { align: 'right' }],
      ['indentParagraph'],
      ['indentParagraph'],
      ['outdentParagraph'],
      ['setParagraphSpacingAfter', { spacing: 8 }],
    ],
    expected: [
      {
        ...paragraph(text('one two')),
        attrs: { textAlign: 'right', indent: 1, paragraphSpacingAfter: 8 },
      },
    ],
  },
  {
    name: 'words are found in any case and replaced, first one and then all',
    from: [paragraph(text('Two-piece, TWO-piece and two-piece'))],
    run: [
      ['findText', { query: 'two-' }],
      ['replaceText', { query: 'two-', replacement: '2 ', all: false }],
      ['replaceText', { query: 'two-', replacement: 'three ', all: true }],
    ],
    expected: [paragraph(text('2 piece, three piece and three piece'))],
  },
  {
    name: 'what was done is undone, and done again',
    run: [['insertPlainText', { text: ' three' }], ['undo'], ['redo']],
    expected: [paragraph(text('one two three'))],
  },
  {
    name: 'rows and columns are added and deleted at the caret',
    from: [twoByTwo],
    run: [['goToPreviousCell'], ['addRowBefore'], ['addColumnAfter'], ['deleteRow']],
    expected: [table(row('tableCell', 'a', '', 'b'), row('tableCell', '', '', ''))],
  },
  {
    name: 'the header row is switched for the whole table',
    from: [twoByTwo],
    run: [['toggleHeaderRow']],
    expected: [table(row('tableHeader', 'a', 'b'), row('tableCell', 'c', 'd'))],
  },
];

for (const { name, run, expected, from = [paragraph(text('one two'))] } of cases) {
  test(name, async () => {
    await show(...from);
    // Each command is awaited before the next is sent, as each one works on the selection and
    // marks that the previous one left.
    for (const [command, payload] of run) await ask(command, payload);
    assert.deepEqual(await shown(), expected);
  });
}

test('a title begins on an empty line, and a removed link leaves the caret where it was', async () => {
  await show(paragraph());
  await ask('applyNamedStyle', { style: 'title' });
  // Keys go to whatever has the focus, so the word arrives only if the editor has it. The look was
  // chosen while the line was empty and has to apply to what is typed later.
  await page.keyboard.type('Prices');
  const size = () =>
    editor()
      .getByText('Prices')
      .evaluate((words) => getComputedStyle(words).fontSize);
  assert.equal(await size(), '32px');
  await ask('selectAll');
  await ask('setLink', { href: 'https://a.example' });
  // With everything selected, the right arrow collapses the selection to the end and the left
  // arrow then steps between `e` and `s`. If `unsetLink` leaves the caret there, the next key
  // gives `Price!s`.
  await moveCaret('ArrowRight');
  await moveCaret('ArrowLeft');
  await ask('unsetLink');
  await page.keyboard.type('!');
  assert.equal(await editor().innerText(), 'Price!s');
});

/** Whatever an editor for web pages would take for its own signs. */
const ordinary = [
  '25. December is fine',
  '',
  '5 * 3 = 15 * 1',
  '- *Bring* _both_ ~~coats~~  and `pins`',
  '# 12, > 40 m, 1) Ikeja',
  '--- ',
];
const asWritten = ordinary.map((line) => paragraph(...(line ? [text(line)] : [])));

test('what people type and paste stays as it is', async () => {
  await show(paragraph());
  for (const [index, line] of ordinary.entries()) {
    // Enter comes before each line except the first, so six lines make six paragraphs.
    if (index) await editor().press('Enter');
    // Typed key by key, because shortcuts such as `# ` or `--- ` react to typing and would not
    // show if the text were filled in at once.
    await editor().pressSequentially(line);
  }
  assert.deepEqual(await shown(), asWritten);

  // Windows line ends must count as a single break, without a stray character or an extra empty
  // paragraph.
  const copied = ordinary.join('\r\n');
  for (const insert of [
    () => paste({ 'text/plain': copied }),
    () => ask('insertPlainText', { text: copied }),
  ]) {
    await show(paragraph());
    await insert();
    assert.deepEqual(await shown(), asWritten);
  }
});

test('a copied page keeps its empty lines and its numbers', async () => {
  await show(paragraph());
  const mail = '<div>Dear Ada<br></div><div><br></div><div>two coats</div>';
  const document = '<b><p>Dear Ada</p><br><p><span><br></span></p><p>two coats</p></b>';
  const list = '<ol start="3"><li>Sew</li><li><p>Press</p></li></ol>';
  const lines: string[][] = [];
  for (const html of [mail, document, list]) {
    await show(paragraph());
    await paste({ 'text/html': html });
    lines.push(await editor().locator('p').allInnerTexts());
  }
  // A `<br>` that closes a filled line adds nothing, while one alone in a `div` or between
  // paragraphs makes an empty line; `document` has two of those in a row. The list begins at 3,
  // and its numbers become part of the words.
  assert.deepEqual(
    lines.map((texts) => texts.map((each) => each.trim())),
    [
      ['Dear Ada', '', 'two coats'],
      ['Dear Ada', '', '', 'two coats'],
      ['3. Sew', '4. Press'],
    ],
  );
});

test('a picture that is pasted goes to the app, and words keep no foreign looks', async () => {
  await show(paragraph());
  await paste({ 'image/png': 'picture' });
  assert.equal((await received('clipboardImage')).dataUri, 'data:image/png;base64,cGljdHVyZQ==');
  await paste({
    'text/html':
      '<p style="color:red"><b>bold</b><img src="https://evil.example/a.png"><script>x</script></p>',
  });
  // Just one paragraph is left, so the picture pasted earlier was handed over without entering the
  // document. Of the second paste, bold stays, while the colour, the image and the script are
  // gone.
  assert.deepEqual(await shown(), [paragraph(text('bold', { type: 'bold' }))]);
});
