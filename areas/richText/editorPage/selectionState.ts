/*
 * Reads from the editor what its selection looks like at this moment and answers with one flat
 * record. Marks and block types are asked of the editor by name, while alignment and spacing come
 * from the attributes of the block that holds the start of the selection. For tables it climbs
 * from that start through the enclosing nodes and then inspects the first row of the table it
 * found. Nothing is kept between calls.
 */
import type { Editor } from '@tiptap/core';
import type { Node } from '@tiptap/pm/model';
import { NodeSelection } from '@tiptap/pm/state';

import type { RichEditorSelectionState } from '../editor/messages';

/** The table around the caret. */
function tableAt({ state }: Editor): { table: Node; start: number } | null {
  const { $from } = state.selection;
  // Climbs from the innermost node outwards, so of nested tables the inner one wins. Depth 0 is
  // the document itself and is left out.
  for (let depth = $from.depth; depth > 0; depth -= 1) {
    const table = $from.node(depth);
    if (table.type.name === 'table') return { table, start: $from.start(depth) };
  }
  return null;
}

/**
 * One ordinary cell in the first row is enough to make this false; later rows do not count.
 */
const hasHeaderRow = (table: Node): boolean => {
  let isHeader = true;
  table.firstChild?.forEach((cell) => {
    if (cell.type.name !== 'tableHeader') isHeader = false;
  });
  return isHeader;
};

export function selectionStateOf(editor: Editor): RichEditorSelectionState {
  const { selection } = editor.state;
  const style = editor.getAttributes('textStyle');
  // Where several blocks are selected, the first one speaks for all. Its own spacing before or
  // after wins over the common `paragraphSpacing`, and an explicit 0 counts as given.
  const block = selection.$from.parent.attrs;
  const align = block.textAlign ?? 'left';
  const table = tableAt(editor)?.table;
  const isActive = (name: string, attributes?: object) => editor.isActive(name, attributes);
  return {
    empty: selection.empty,
    bold: isActive('bold'),
    italic: isActive('italic'),
    underline: isActive('underline'),
    strike: isActive('strike'),
    superscript: isActive('superscript'),
    subscript: isActive('subscript'),
    fontFamily: style.fontFamily ?? undefined,
    fontSize: style.fontSize ?? undefined,
    color: style.color ?? undefined,
    highlightColor: editor.getAttributes('highlight').color ?? '',
    lineHeight: style.lineHeight ?? undefined,
    bulletList: isActive('bulletList'),
    orderedList: isActive('orderedList'),
    heading1: isActive('heading', { level: 1 }),
    heading2: isActive('heading', { level: 2 }),
    heading3: isActive('heading', { level: 3 }),
    blockquote: isActive('blockquote'),
    codeBlock: isActive('codeBlock'),
    alignLeft: align === 'left',
    alignCenter: align === 'center',
    alignRight: align === 'right',
    alignJustify: align === 'justify',
    paragraphSpacingBefore: block.paragraphSpacingBefore ?? block.paragraphSpacing ?? 0,
    paragraphSpacingAfter: block.paragraphSpacingAfter ?? block.paragraphSpacing ?? 0,
    table: table !== undefined,
    tableHeader: table !== undefined && hasHeaderRow(table),
    image: selection instanceof NodeSelection && selection.node.type.name === 'orvantaImage',
  };
}
