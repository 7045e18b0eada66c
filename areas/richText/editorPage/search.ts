import type { Editor } from '@tiptap/core';
import { TextSelection } from '@tiptap/pm/state';

interface Found {
  from: number;
  to: number;
}

/** Every place where the words stand within one paragraph, in any letter case. */
function findAll({ state }: Editor, query: string): Found[] {
  const found: Found[] = [];
  const pattern = new RegExp(query.replace(/[$()*+./?[\\\]^{|}]/g, '\\$&'), 'giu');
  state.doc.descendants((node, position) => {
    if (!node.isTextblock) return true;
    // Pictures and line breaks take one place each, as they do in the document.
    const text = node.textBetween(0, node.content.size, '', '\uFFFC');
    for (const match of text.matchAll(pattern)) {
      const from = position + 1 + match.index;
      found.push({ from, to: from + match[0].length });
    }
    return false;
  });
  return found;
}

function select(editor: Editor, { from, to }: Found): void {
  const { state, view } = editor;
  view.dispatch(state.tr.setSelection(TextSelection.create(state.doc, from, to)).scrollIntoView());
}

/** Selects the next place after the selection, and after the last one the first again. */
export function findText(editor: Editor, query: string): void {
  const found = findAll(editor, query);
  const { to } = editor.state.selection;
  const next = found.find(({ from }) => from >= to) ?? found[0];
  if (next) select(editor, next);
}

/** Replaces the place that is selected, else the next one, and goes on to the one after it. */
export function replaceText(
  editor: Editor,
  query: string,
  replacement: string,
  isForAll: boolean,
): void {
  const found = findAll(editor, query);
  const { from: caret } = editor.state.selection;
  const next = found.find(({ from }) => from >= caret) ?? found[0];
  if (!next) return;
  const { tr } = editor.state;
  // From the last to the first: the places before stay where they are.
  for (const { from, to } of isForAll ? found.reverse() : [next]) {
    if (replacement) tr.insertText(replacement, from, to);
    else tr.delete(from, to);
  }
  if (!isForAll) {
    tr.setSelection(TextSelection.create(tr.doc, next.from + replacement.length));
  }
  editor.view.dispatch(tr);
  if (!isForAll) findText(editor, query);
}
