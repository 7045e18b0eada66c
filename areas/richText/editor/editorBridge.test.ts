/*
 * Plays the editor page against the real bridge, without any browser. Commands that the bridge
 * posts are recorded and, where the test has prepared a result, answered at once; events of the
 * page are sent in as JSON text, as they would arrive. The tests follow the bridge through
 * loading, replacing a document and failing requests, where the order of events decides what is
 * kept.
 */
import type { OrvantaRichDocument } from '../document/records';
import { orvantaToEngineDocument } from '../engine';
import { createEditorBridge, type EditorHost } from './editorBridge';
import type { RichEditorCommand } from './messages';

const documentOf = (text: string): OrvantaRichDocument => ({
  type: 'doc',
  content: [{ type: 'paragraph', content: [{ type: 'text', text }] }],
});

/** A bridge to a page that says only what the test has it say. */
function openBridge(answers: Record<string, unknown> = { setContent: null }) {
  const sent: RichEditorCommand[] = [];
  const bridge = createEditorBridge();
  const say = (event: object) => bridge.receive(JSON.stringify(event));
  const report = (text: string) =>
    say({ type: 'content', document: orvantaToEngineDocument(documentOf(text)), plainText: text });
  const host = {
    document: documentOf('draft'),
    look: {},
    placeholder: 'Message…',
    post(text: string) {
      const command = JSON.parse(text) as RichEditorCommand;
      sent.push(command);
      const { id, command: name } = command;
      // Answers inside `post` itself, which works because the bridge registers a request before
      // sending it. A name missing from `answers` leaves the request open.
      if (name in answers) say({ type: 'response', id, ok: true, result: answers[name] });
    },
    onContentShown: jest.fn(),
    onDocumentChange: jest.fn(),
    onHeightChange: jest.fn(),
    onReady: jest.fn(),
    onFailure: jest.fn(),
  } satisfies EditorHost;
  bridge.connect(host);
  const shown = () =>
    sent.filter(({ command }) => command === 'setContent').map(({ payload }) => payload.document);
  return { bridge, host, sent, say, report, shown };
}

/** Until everything that is under way has been dealt with. */
const settled = () => new Promise((resolve) => setImmediate(resolve));

afterEach(() => jest.useRealTimers());

test('a page shows the draft when it is ready, and the last words when it was loaded anew', async () => {
  const { bridge, host, say, report, shown, sent } = openBridge();
  // Ignored, because the bridge counts one replacement as pending until the page is ready.
  // Otherwise the empty page would overwrite the draft.
  report('the page is still empty');
  // Somebody is faster than the page.
  bridge.handle.command('toggleBold');
  say({ type: 'ready' });
  await settled();
  // The early command comes last: sent before `setContent`, its effect would be undone.
  expect(sent.map(({ command }) => command)).toEqual([
    'setLook',
    'setPlaceholder',
    'setContent',
    'toggleBold',
  ]);
  expect(host.onDocumentChange).not.toHaveBeenCalled();
  expect(host.onReady).toHaveBeenCalledTimes(1);

  report('written');
  expect(host.onDocumentChange).toHaveBeenCalledWith(documentOf('written'), 'written');
  // A second "ready" means that the page has started afresh, so it gets the last reported document
  // and not the host's first one.
  say({ type: 'ready' });
  await settled();
  expect(shown()).toEqual(['draft', 'written'].map(documentOf).map(orvantaToEngineDocument));
});

test('what the page reports from before a replacement brings nothing back', async () => {
  const answers: Record<string, unknown> = { setContent: null };
  const { bridge, host, say, report, sent } = openBridge(answers);
  say({ type: 'ready' });
  await settled();
  // From here `setContent` stays unanswered, which holds the replacement open while the old report
  // arrives.
  delete answers.setContent;
  const replacing = bridge.replaceDocument(documentOf(''));
  report('sent a moment ago');
  // A response without `ok` counts as success, since only an explicit false rejects.
  say({ type: 'response', id: sent.at(-1)?.id });
  expect(await replacing).toBe(true);
  expect(host.onDocumentChange).not.toHaveBeenCalled();
  // The confirmation brought the count of pending replacements back to 0, so reports pass again.
  report('next');
  expect(host.onDocumentChange).toHaveBeenCalledTimes(1);
});

test('a request fails at once, in time, or with the reason of the page', async () => {
  const { bridge, say, sent } = openBridge({ setContent: null, insertTable: false });
  const { handle } = bridge;
  await expect(handle.getSnapshot()).rejects.toThrow('Rich editor is not ready');
  // A request before "ready" is refused without posting anything, not queued as plain commands
  // are.
  expect(sent).toEqual([]);
  say({ type: 'ready' });
  await settled();
  const size = { rows: 2, cols: 2, withHeaderRow: true };
  // The page did answer, but with false, which the bridge turns into a refusal.
  await expect(handle.insertTable(size)).rejects.toThrow('RTF table insertion was rejected');

  const refused = handle.getSelectedText();
  // An empty reason gives way to the general sentence.
  say({ type: 'response', id: sent.at(-1)?.id, ok: false, error: '' });
  await expect(refused).rejects.toThrow('Rich editor command failed');

  // Must come before the request, whose deadline would otherwise run on the real clock.
  jest.useFakeTimers();
  const unanswered = expect(handle.getSnapshot()).rejects.toThrow(
    'Rich editor getDocument timed out',
  );
  jest.advanceTimersByTime(5000);
  await unanswered;
});

test('texts that are no messages are ignored', () => {
  const { bridge, host } = openBridge();
  // In turn: broken JSON, JSON without fields, an unknown type, and a response whose id nobody
  // waits for.
  for (const text of ['{', 'null', '[]', '{"type":"other"}', '{"type":"response"}']) {
    bridge.receive(text);
  }
  expect(host.onFailure).not.toHaveBeenCalled();
});
