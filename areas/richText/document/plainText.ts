import type { RichNode } from '@/areas/messages/records';
import type { OrvantaRichNode } from './records';

const withoutLastBreak = (text: string) => text.replace(/\n$/, '');

const joined = (parts: string[]) => parts.join('');
const line = (parts: string[]) => `${joined(parts)}\n`;
const cell = (parts: string[]) => withoutLastBreak(joined(parts));

/** How a node joins the texts of its children. Types that are not listed add nothing between them. */
const joinByType = new Map<string | undefined, (parts: string[]) => string>([
  ['hard_break', () => '\n'],
  ['horizontal_rule', () => '\n'],
  ['page_break', () => '\n'],
  ['paragraph', line],
  ['heading', line],
  ['blockquote', line],
  ['code_block', line],
  ['list_item', line],
  ['table_cell', cell],
  ['table_header', cell],
  ['table_row', (cells) => `${cells.join('\t')}\n`],
  ['table', (rows) => `${cell(rows)}\n`],
]);

function textOf(node: Partial<OrvantaRichNode>): string {
  if (node.type === 'text') return node.text ?? '';
  if (node.type === 'inline_image') return node.attrs?.caption ?? '';
  return (joinByType.get(node.type) ?? joined)((node.content ?? []).map(textOf));
}

/** A line for each block, and tabs between the cells of a table. */
export function plainTextFromOrvantaDocument(document: RichNode | null | undefined): string {
  const text = textOf((document ?? {}) as Partial<OrvantaRichNode>);
  return withoutLastBreak(text.replace(/\n{3,}/g, '\n\n'));
}
