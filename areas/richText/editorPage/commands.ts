/*
 * Carries out the app's commands on the Tiptap editor. `page.ts` looks a command up by name,
 * focuses the editor first unless the name is in `quietCommands`, and sends back what the entry
 * returns. Entries call Tiptap's own commands, or build a ProseMirror transaction from the current
 * state and dispatch it. Each dispatch makes `page.ts` report the selection, and the content too
 * if the document changed, so nothing here has to report by itself.
 */
import type { Editor } from '@tiptap/core';
import { NodeSelection } from '@tiptap/pm/state';

import type { Fields } from '@/base/fields';
import { findText, replaceText } from './search';

/**
 * The result may travel back to the app as JSON, and an error thrown here becomes a failed
 * response.
 */
type Command = (editor: Editor, payload: Fields) => unknown;

const text = (value: unknown): string => (typeof value === 'string' ? value : '');

/** Changes the paragraphs, headings and code that the selection touches, in all selected cells. */
function updateBlocks(editor: Editor, changed: (attributes: Fields) => Fields): void {
  const { state, view } = editor;
  const { tr } = state;
  // Selected table cells give one range each, ordinary text a single one.
  for (const { $from, $to } of state.selection.ranges) {
    state.doc.nodesBetween($from.pos, $to.pos, (node, position) => {
      // The walk also meets the lists, quotes and cells around the text. They are passed over, but
      // their children are still visited.
      if (!node.isTextblock) return;
      // New attributes leave a node's size as it is, so positions found in the old document stay
      // right while `tr` grows.
      tr.setNodeMarkup(position, undefined, { ...node.attrs, ...changed(node.attrs) });
    });
  }
  // One transaction for all blocks, so a single undo takes the whole change back.
  view.dispatch(tr);
}

/**
 * In steps of 18 pixels, as extensions.ts draws them: 108 pixels at most.
 */
const mostIndent = 6;

const indentBy =
  (step: number): Command =>
  (editor) =>
    updateBlocks(editor, ({ indent }) => {
      // No indent counts as 0. Another step from 6 stays at 6, and a step back from 0 stays at 0.
      const level = Math.min(Math.max(Number(indent ?? 0) + step, 0), mostIndent);
      // Level 0 is stored as null, the default, so that it is left out of the HTML and of the
      // written document.
      return { indent: level || null };
    });

/**
 * `name` is the attribute and `given` the payload's field: { align: 'center' } sets textAlign to
 * 'center'. A field that is missing puts the attribute back to its default, null.
 */
const setBlock =
  (name: string, given: string): Command =>
  (editor, payload) =>
    updateBlocks(editor, () => ({ [name]: payload[given] }));

/**
 * An empty colour or a height of 0 becomes null, which takes the attribute off the cell.
 */
const setCell =
  (name: string, given: string): Command =>
  (editor, payload) =>
    editor.commands.setCellAttribute(name, payload[given] || null);

/** Whole paragraphs in a size of their own: documents know neither titles nor subtitles. */
const sizeByStyle: Record<string, string> = { title: '32px', subtitle: '20px' };

const applyNamedStyle: Command = (editor, payload) => {
  const style = text(payload.style);
  // An old quote is lifted first, so that other styles leave it and 'quote' does not nest a second
  // one in it.
  const plain = editor.chain().unsetBlockquote();
  // 'heading2' gives level 2. Title, subtitle and quote match neither this nor 'code' and become
  // paragraphs.
  const level = /^heading([1-3])$/.exec(style)?.[1];
  if (level) plain.setHeading({ level: Number(level) as 1 | 2 | 3 });
  else if (style === 'code') plain.setCodeBlock();
  else plain.setParagraph();
  plain.run();
  // Read only after the chain has run, since lifting a quote moves the positions.
  const { $from, $to, from, to } = editor.state.selection;
  // Null for the other styles, so that a title turned into a paragraph loses its 32px.
  const fontSize = sizeByStyle[style] ?? null;
  // On an empty line it counts for what is typed next, until the selection is set again.
  if ($from.start() === $to.end()) editor.commands.setMark('textStyle', { fontSize });
  else {
    // The mark needs the whole paragraphs selected, even if only a word was. Marks move no
    // positions, so `from` and `to` still fit when the selection is put back.
    editor
      .chain()
      .setTextSelection({ from: $from.start(), to: $to.end() })
      .setMark('textStyle', { fontSize })
      .setTextSelection({ from, to })
      .run();
  }
  // Comes last because the wrapping shifts positions, and the ones read above would no longer fit.
  if (style === 'quote') editor.commands.setBlockquote();
};

/** Links the chosen words. Where there are none, the address is written out. */
const setLink: Command = (editor, payload) => {
  const href = text(payload.href);
  const { state, view } = editor;
  const { selection, schema, storedMarks } = state;
  // A caret inside a link counts as well: the range grows to the whole link, which gets the new
  // address.
  if (!selection.empty || editor.isActive('link')) {
    return editor.chain().extendMarkRange('link').setLink({ href }).run();
  }
  const address = href.replace(/^(mailto:|tel:|https?:\/*$)/i, '');
  if (!address) return false;
  // Marks switched on for the next letter go before those around the caret, so the address looks
  // like text typed here.
  const marks = schema.mark('link', { href }).addToSet(storedMarks ?? selection.$from.marks());
  view.dispatch(state.tr.replaceSelectionWith(schema.text(address, marks), false));
  return true;
};

/** A picture keeps its proportions when its width changes. */
const updateImage: Command = ({ state, view }, payload) => {
  const { selection, tr } = state;
  if (!(selection instanceof NodeSelection)) return;
  const { width, height } = selection.node.attrs;
  // A picture of 400 by 300 that is set to 200 wide gets a height of 150. Without both old sizes
  // no height is worked out.
  const scaled =
    typeof payload.width === 'number' && width && height
      ? { height: Math.round((height * payload.width) / width) }
      : {};
  // The order decides: the payload overrides the old attributes, and the scaled height overrides
  // one in the payload.
  tr.setNodeMarkup(selection.from, undefined, { ...selection.node.attrs, ...payload, ...scaled });
  // The changed node replaces the old one, so it is selected anew; otherwise the next change of
  // width would find no picture.
  view.dispatch(tr.setSelection(NodeSelection.create(tr.doc, selection.from)));
};

/** Fills in what shows an encrypted picture, wherever it stands. Nothing that could be undone. */
const showPicture: Command = ({ state, view }, { mediaUrl, src }) => {
  const { tr } = state;
  state.doc.descendants((node, position) => {
    // Goes through the whole document, since the same picture may stand in several places.
    if (node.type.name !== 'orvantaImage' || node.attrs.mediaUrl !== mediaUrl) return;
    tr.setNodeMarkup(position, undefined, { ...node.attrs, src });
  });
  // Without a match nothing is dispatched, and so nothing is reported.
  if (tr.docChanged) view.dispatch(tr.setMeta('addToHistory', false));
};

/** True when the document took it up. */
function insert(editor: Editor, run: () => boolean): boolean {
  // Documents are immutable, so this one still shows the state before `run`, even after a
  // dispatch.
  const before = editor.state.doc;
  return run() && !editor.state.doc.eq(before);
}

/** What the app can ask for, beside what `page.ts` answers itself. */
export const commands: Record<string, Command> = {
  // Empty because `page.ts` has already set the focus by the time it runs.
  focus: () => {},
  // The first '\n' goes between blocks, the second stands for each picture or other leaf.
  getSelectedText: ({ state }) => {
    const { from, to } = state.selection;
    return state.doc.textBetween(from, to, '\n', '\n');
  },
  // Takes the way of a plain text paste, so outside code blocks `linesOf` makes a paragraph of
  // each line.
  insertPlainText: ({ view }, payload) => view.pasteText(text(payload.text)),
  deleteSelection: (editor) => editor.commands.deleteSelection(),
  insertImage: (editor, attrs) =>
    insert(editor, () => editor.commands.insertContent({ type: 'orvantaImage', attrs })),
  showPicture,
  updateImage,

  toggleBold: (editor) => editor.commands.toggleBold(),
  toggleItalic: (editor) => editor.commands.toggleItalic(),
  toggleUnderline: (editor) => editor.commands.toggleUnderline(),
  toggleStrike: (editor) => editor.commands.toggleStrike(),
  toggleSuperscript: (editor) => editor.commands.toggleSuperscript(),
  toggleSubscript: (editor) => editor.commands.toggleSubscript(),
  // setMark merges with the textStyle already there, so a new font keeps the size and colour.
  setFontFamily: (editor, { fontFamily }) => editor.commands.setMark('textStyle', { fontFamily }),
  setFontSize: (editor, { fontSize }) => editor.commands.setMark('textStyle', { fontSize }),
  setColor: (editor, { color }) => editor.commands.setMark('textStyle', { color }),
  setLineHeight: (editor, { lineHeight }) => editor.commands.setMark('textStyle', { lineHeight }),
  toggleHighlight: (editor, { color }) => editor.commands.toggleHighlight({ color: text(color) }),
  setLink,
  unsetLink(editor) {
    const { from, to } = editor.state.selection;
    // Otherwise the next tool or letter would replace the words that were linked.
    editor.chain().extendMarkRange('link').unsetLink().setTextSelection({ from, to }).run();
  },
  clearFormatting: (editor) => editor.chain().unsetAllMarks().clearNodes().run(),

  applyNamedStyle,
  setTextAlign: setBlock('textAlign', 'align'),
  indentParagraph: indentBy(1),
  outdentParagraph: indentBy(-1),
  setParagraphSpacingBefore: setBlock('paragraphSpacingBefore', 'spacing'),
  setParagraphSpacingAfter: setBlock('paragraphSpacingAfter', 'spacing'),
  toggleBulletList: (editor) => editor.commands.toggleBulletList(),
  toggleOrderedList: (editor) => editor.commands.toggleOrderedList(),
  sinkListItem: (editor) => editor.commands.sinkListItem('listItem'),
  liftListItem: (editor) => editor.commands.liftListItem('listItem'),
  setHorizontalRule: (editor) => editor.commands.setHorizontalRule(),
  // Nothing can be typed in a page break, so a paragraph follows it.
  insertPageBreak: (editor) =>
    editor.commands.insertContent([{ type: 'pageBreak' }, { type: 'paragraph' }]),

  insertTable: (editor, { rows, cols, withHeaderRow }) =>
    insert(editor, () =>
      editor.commands.insertTable({
        rows: Number(rows),
        cols: Number(cols),
        withHeaderRow: withHeaderRow === true,
      }),
    ),
  deleteTable: (editor) => editor.commands.deleteTable(),
  addRowBefore: (editor) => editor.commands.addRowBefore(),
  addRowAfter: (editor) => editor.commands.addRowAfter(),
  deleteRow: (editor) => editor.commands.deleteRow(),
  addColumnBefore: (editor) => editor.commands.addColumnBefore(),
  addColumnAfter: (editor) => editor.commands.addColumnAfter(),
  deleteColumn: (editor) => editor.commands.deleteColumn(),
  toggleHeaderRow: (editor) => editor.commands.toggleHeaderRow(),
  toggleHeaderColumn: (editor) => editor.commands.toggleHeaderColumn(),
  mergeCells: (editor) => editor.commands.mergeCells(),
  splitCell: (editor) => editor.commands.splitCell(),
  goToPreviousCell: (editor) => editor.commands.goToPreviousCell(),
  goToNextCell: (editor) => editor.commands.goToNextCell(),
  setCellBackground: setCell('backgroundColor', 'color'),
  setCellBorderColor: setCell('borderColor', 'color'),
  setCellBorderStyle: setCell('borderStyle', 'style'),
  setCellMinHeight: setCell('minHeight', 'height'),

  selectAll: (editor) => editor.commands.selectAll(),
  undo: (editor) => editor.commands.undo(),
  redo: (editor) => editor.commands.redo(),
  findText: (editor, { query }) => findText(editor, text(query)),
  // Only a real `true` replaces every place; anything else replaces one.
  replaceText: (editor, { query, replacement, all }) =>
    replaceText(editor, text(query), text(replacement), all === true),
};

/** These ask or show something, and leave the focus where it is. */
export const quietCommands = new Set(['getSelectedText', 'showPicture']);
