import { withDeadline } from '@/base/async';
import { type Fields, fieldsOf } from '@/base/fields';
import type { OrvantaRichDocument, RichImageAttributes } from '../document/records';
import { type EngineNode, engineToOrvantaDocument, orvantaToEngineDocument } from '../engine';
import {
  type EngineContent,
  type RichEditorCommand,
  type RichEditorEvent,
  type RichEditorSelectionState,
  requestPrefix,
} from './messages';

const answerDeadline = 5000;

/** What the editor holds at one moment. */
export interface RichEditorSnapshot {
  document: OrvantaRichDocument;
  plainText: string;
}

/** What whoever shows the editor can do with it. Requests fail with a reason when it can't answer. */
export interface RichComposerHandle {
  /** Sends any command of the page without waiting. */
  command(name: string, payload?: Fields): void;
  focus(): void;
  clear(): void;
  insertImage(attributes: RichImageAttributes): Promise<void>;
  insertTable(size: { rows: number; cols: number; withHeaderRow: boolean }): Promise<void>;
  getSelectedText(): Promise<string>;
  insertPlainText(text: string): void;
  deleteSelection(): void;
  getSnapshot(): Promise<RichEditorSnapshot>;
}

/** Whoever shows the page. */
export interface EditorHost {
  /** Hands a text to the page. */
  post: (text: string) => void;
  /** What the page shows when it starts. */
  document: OrvantaRichDocument;
  /** How it looks: sent as soon as the page listens, before its content. */
  look: Fields;
  placeholder: string;
  /** The page shows a document that the app has given. */
  onContentShown: (document: OrvantaRichDocument) => void;
  onDocumentChange: (document: OrvantaRichDocument, plainText: string) => void;
  onHeightChange: (height: number) => void;
  onSelectionChange?: (state: RichEditorSelectionState) => void;
  onClipboardImage?: (dataUri: string, mimeType: string) => void;
  onReady?: () => void;
  onFailure?: (reason: string) => void;
}

interface Answer {
  resolve: (result: unknown) => void;
  reject: (error: Error) => void;
}

/** The app's end of the line to the editor page. */
export function createEditorBridge() {
  let host: EditorHost | null = null;
  const waiting = new Map<string, Answer>();
  let isReady = false;
  /** Replacements of the document that the page has not confirmed: what it reports is outdated. */
  let replacing = 1;
  let last: OrvantaRichDocument | null = null;
  let commands = 0;
  /** What was asked before the page showed its document, which would have undone it. */
  let early: [name: string, payload: Fields][] | null = [];

  const newId = (prefix: string) => {
    commands += 1;
    return `${prefix}${Date.now()}-${commands}`;
  };

  function send(id: string, command: string, payload: Fields): void {
    const message: RichEditorCommand = { type: 'command', id, command, payload };
    host?.post(JSON.stringify(message));
  }

  const tell = (name: string, payload: Fields) => send(newId('rn-'), name, payload);

  const command: RichComposerHandle['command'] = (name, payload = {}) => {
    if (early) early.push([name, payload]);
    else tell(name, payload);
  };

  async function request(name: string, payload: Fields = {}): Promise<unknown> {
    if (!isReady) throw new Error('Rich editor is not ready');
    const id = newId(requestPrefix);
    const answer = new Promise<unknown>((resolve, reject) => waiting.set(id, { resolve, reject }));
    send(id, name, payload);
    try {
      return await withDeadline(answer, answerDeadline, `Rich editor ${name} timed out`);
    } finally {
      waiting.delete(id);
    }
  }

  /** Shows another document in the place of what was written. False when the page failed to. */
  async function replaceDocument(document: OrvantaRichDocument): Promise<boolean> {
    // A page that is still loading asks for the document itself.
    if (!isReady) return false;
    replacing += 1;
    last = document;
    try {
      await request('setContent', { document: orvantaToEngineDocument(document) });
      replacing -= 1;
      host?.onContentShown(document);
      return true;
    } catch (error) {
      host?.onFailure?.(`Rich editor hydration failed: ${(error as Error).message}`);
      return false;
    }
  }

  async function start(): Promise<void> {
    isReady = true;
    replacing = 0;
    if (!host) return;
    early ??= [];
    tell('setLook', host.look);
    tell('setPlaceholder', { placeholder: host.placeholder });
    if (!(await replaceDocument(last ?? host.document))) return;
    const asked = early ?? [];
    early = null;
    for (const [name, payload] of asked) tell(name, payload);
    host.onReady?.();
  }

  const insert = async (name: string, payload: Fields, refusal: string) => {
    if (!(await request(name, payload))) throw new Error(refusal);
    await request('getDocument');
  };

  const snapshotOf = ({ document, plainText }: Partial<EngineContent>): RichEditorSnapshot => ({
    document: engineToOrvantaDocument(document),
    plainText: plainText ?? '',
  });

  const handle: RichComposerHandle = {
    command,
    focus: () => command('focus'),
    clear: () => command('clear'),
    async insertImage(attributes) {
      const picture = { ...attributes };
      // A page that is still loading gets it with its document.
      if (early) command('insertImage', picture);
      else await insert('insertImage', picture, 'RTF image insertion was rejected');
    },
    insertTable: (size) => insert('insertTable', size, 'RTF table insertion was rejected'),
    getSelectedText: async () => String((await request('getSelectedText')) ?? ''),
    insertPlainText: (text) => command('insertPlainText', { text }),
    deleteSelection: () => command('deleteSelection'),
    getSnapshot: async () => snapshotOf(fieldsOf(await request('getDocument'))),
  };

  function receive(event: RichEditorEvent): void {
    switch (event.type) {
      case 'ready':
        void start();
        break;
      case 'response': {
        const answer = waiting.get(event.id);
        if (event.ok !== false) answer?.resolve(event.result);
        else answer?.reject(new Error(event.error || 'Rich editor command failed'));
        break;
      }
      case 'height':
        host?.onHeightChange(event.height);
        break;
      case 'clipboardImage':
        host?.onClipboardImage?.(event.dataUri ?? '', event.mimeType || 'image/png');
        break;
      case 'selection':
        host?.onSelectionChange?.(event.state ?? {});
        break;
      case 'content':
        if (replacing) break;
        last = engineToOrvantaDocument(event.document satisfies EngineNode);
        host?.onDocumentChange(last, event.plainText ?? '');
        break;
    }
  }

  return {
    /** Call it whenever something of the host has changed. */
    connect(next: EditorHost): void {
      host = next;
    },
    handle,
    /** Changes how the page looks. A page that is still loading gets the host's newest look by itself. */
    adjust(name: 'setLook' | 'setPlaceholder', payload: Fields): void {
      if (isReady) tell(name, payload);
    },
    replaceDocument,
    /** Takes a text of the page. One that is no message is ignored. */
    receive(text: string): void {
      let event: unknown;
      try {
        event = JSON.parse(text);
      } catch {
        return;
      }
      receive(fieldsOf(event) as unknown as RichEditorEvent);
    },
  };
}
