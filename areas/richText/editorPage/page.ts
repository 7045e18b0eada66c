import { Editor } from '@tiptap/core';
import { Placeholder } from '@tiptap/extensions';
import type { Node } from '@tiptap/pm/model';
import { EditorState, Selection } from '@tiptap/pm/state';

import { fieldsOf, isFields } from '@/base/fields';
import {
  type EngineContent,
  type RichEditorCommand,
  type RichEditorEvent,
  requestPrefix,
} from '../editor/messages';
import type { EngineNode } from '../engine';
import { commands, quietCommands } from './commands';
import { readDocument, writeDocument } from './engineDocument';
import expandedStyle from './expanded.css';
import { extensionsOf } from './extensions';
import { linesOf, mendCopiedPage } from './pasting';
import { selectionStateOf } from './selectionState';

declare global {
  interface Window {
    /** Where the phone listens. In a browser the page around this one does. */
    ReactNativeWebView?: { postMessage(text: string): void };
  }
}

const highest = 320;
/** In milliseconds: whoever types fast is reported now and then, and once more at the end. */
const leastPause = 80;

let placeholder = '';

function tell(event: RichEditorEvent): void {
  const text = JSON.stringify(event);
  if (window.ReactNativeWebView) window.ReactNativeWebView.postMessage(text);
  else window.parent.postMessage(text, '*');
}

const place = document.getElementById('editor')!;

const editor = new Editor({
  element: place,
  extensions: extensionsOf(Placeholder.configure({ placeholder: () => placeholder })),
  // They would change what people write: "25. December" would become the first item of a list.
  enableInputRules: false,
  enablePasteRules: false,
  coreExtensionOptions: { clipboardTextSerializer: { blockSeparator: '\n' } },
  editorProps: {
    attributes: { role: 'textbox', 'aria-multiline': 'true', 'aria-label': 'Message' },
    clipboardTextParser: linesOf,
    transformPastedHTML: mendCopiedPage,
    handlePaste: (_, event) => withholdPicture(event.clipboardData),
    handleDrop: (_, event) => withholdPicture(event.dataTransfer),
  },
  onTransaction({ transaction }) {
    if (transaction.docChanged) reportContentSoon();
    tell({ type: 'selection', state: selectionStateOf(editor) });
    reportHeight();
  },
});

/** Hands a picture to the app, which encrypts it before it comes back into the document. */
function withholdPicture(data: DataTransfer | null): boolean {
  const file = [...(data?.files ?? [])].find(({ type }) => type.startsWith('image/'));
  // Copied words may bring a picture of themselves along.
  if (!file || data?.getData('text/plain')) return false;
  const reader = new FileReader();
  reader.onload = () => {
    tell({ type: 'clipboardImage', dataUri: String(reader.result), mimeType: file.type });
  };
  reader.readAsDataURL(file);
  return true;
}

const plainTextOf = ({ type, attrs }: Node): string =>
  type.name === 'orvantaImage' ? (attrs.caption ?? '') : '\n';

function contentOf({ state }: Editor): EngineContent {
  const { doc } = state;
  return {
    document: writeDocument(doc),
    plainText: doc.textBetween(0, doc.content.size, '\n', plainTextOf),
  };
}

let reportTimer: ReturnType<typeof setTimeout> | undefined;
let pause = leastPause;

function reportContentSoon(): void {
  reportTimer ??= setTimeout(reportContent, pause);
}

function reportContent(): void {
  clearTimeout(reportTimer);
  reportTimer = undefined;
  const start = performance.now();
  tell({ type: 'content', ...contentOf(editor) });
  // A long document must not take up the time in which somebody types.
  pause = Math.max(leastPause, 20 * (performance.now() - start));
}

let reportedHeight = 0;

function reportHeight(): void {
  const rawHeight = editor.view.dom.scrollHeight;
  if (rawHeight === reportedHeight) return;
  reportedHeight = rawHeight;
  const height = Math.min(rawHeight, highest);
  tell({ type: 'height', height, rawHeight, capped: rawHeight > highest });
}

/** Begins anew: nothing of what was there before comes back by "undo". */
function replaceDocument(document: EngineNode): void {
  const { schema, plugins } = editor.state;
  const doc = readDocument(schema, document);
  editor.view.updateState(
    EditorState.create({ schema, plugins, doc, selection: Selection.atEnd(doc) }),
  );
  place.style.visibility = 'visible';
  // Tells the app of it as of any other change.
  editor.view.dispatch(editor.state.tr);
  reportContent();
}

const emptyDocument: EngineNode = { type: 'doc', content: [{ type: 'paragraph' }] };

function setLook({ isExpanded, colors }: Record<string, unknown>): void {
  for (const [name, color] of Object.entries(fieldsOf(colors))) {
    document.documentElement.style.setProperty(`--${name}`, String(color));
  }
  if (!isExpanded || document.body.dataset.orvantaExpanded) return;
  document.body.dataset.orvantaExpanded = 'true';
  const style = document.createElement('style');
  style.id = 'orvanta-expanded-editor-style';
  style.textContent = expandedStyle;
  document.head.append(style);
}

function carryOut({ command, payload }: RichEditorCommand): unknown {
  switch (command) {
    case 'setLook':
      return setLook(payload);
    case 'setPlaceholder':
      placeholder = String(payload.placeholder ?? '');
      // Draws it.
      return editor.view.dispatch(editor.state.tr);
    case 'setContent':
      return replaceDocument(payload.document as EngineNode);
    case 'clear':
      return replaceDocument(emptyDocument);
    case 'getDocument':
      return contentOf(editor);
  }
  const run = commands[command];
  if (!run) throw new Error(`The editor knows no ${command}`);
  if (quietCommands.has(command)) return run(editor, payload);
  editor.commands.focus();
  const result = run(editor, payload);
  editor.commands.scrollIntoView();
  return result;
}

const isCommand = (value: unknown): value is RichEditorCommand =>
  isFields(value) && value.type === 'command' && typeof value.command === 'string';

window.addEventListener('message', ({ data, source }) => {
  // The phone's messages come from nowhere. Pages that this one might have opened are not asked.
  if (source && source !== window.parent) return;
  let command: unknown;
  try {
    command = JSON.parse(String(data));
  } catch {
    return;
  }
  if (!isCommand(command)) return;
  const { id } = command;
  const respond = (response: { ok: boolean; result?: unknown; error?: string }) => {
    if (String(id).startsWith(requestPrefix)) tell({ type: 'response', id, ...response });
  };
  try {
    respond({ ok: true, result: carryOut({ ...command, payload: fieldsOf(command.payload) }) });
  } catch (error) {
    respond({ ok: false, error: error instanceof Error ? error.message : String(error) });
  }
});

// Browsers give the focus back to the page, not to what had it there: for instance after a choice in
// one of the app's sheets.
window.addEventListener('focus', () => {
  if (document.activeElement === document.body) editor.commands.focus();
});
window.addEventListener('resize', () => {
  reportHeight();
  // The keyboard or a new line has moved the caret.
  if (editor.isFocused) editor.commands.scrollIntoView();
});
// Words are as high as their font, which may come a moment later.
void document.fonts.ready.then(reportHeight);
tell({ type: 'ready' });
