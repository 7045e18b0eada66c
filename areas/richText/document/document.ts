import { fieldsOf } from '@/base/fields';
import { attributeRules } from './attributes';
import { cleanMarks } from './marks';
import type { OrvantaRichDocument, OrvantaRichNode, OrvantaRichNodeType } from './records';
import { cleanString } from './values';

export const maxDepth = 24;
/** The root and 5,000 below it. */
const maxNodes = 5001;
export const maxCharacters = 100_000;

const leaves = new Set<OrvantaRichNodeType>(['hard_break', 'horizontal_rule', 'page_break']);

/** Shared by everyone: copy it to change it. */
export const EMPTY_ORVANTA_RICH_DOCUMENT: OrvantaRichDocument = {
  type: 'doc',
  content: [{ type: 'paragraph' }],
};

/** What has been read so far: the limits hold for the whole document. */
interface Progress {
  nodes: number;
  characters: number;
  /** What is still being written keeps every word: it is refused when it is sent, not cut before. */
  readonly isDraft: boolean;
}

/**
 * Makes a valid document of any value. What doesn't fit is dropped, brought into range or cut;
 * only a root of another type is refused. With `allowLocalMedia`, for documents that never leave this
 * phone, addresses of its files are kept, and any length.
 */
export function normalizeOrvantaRichDocument(
  document: unknown,
  { allowLocalMedia }: { allowLocalMedia?: boolean } = {},
): OrvantaRichDocument {
  const progress = { nodes: 0, characters: 0, isDraft: allowLocalMedia === true };
  const root = sanitizeNode(document ?? EMPTY_ORVANTA_RICH_DOCUMENT, 0, progress);
  if (root?.type !== 'doc') throw new Error('Invalid Orvanta rich document');
  return { type: 'doc', content: root.content ?? [{ type: 'paragraph' }] };
}

function sanitizeNode(value: unknown, depth: number, progress: Progress): OrvantaRichNode | null {
  if (value === undefined || value === null) return null;
  if (!progress.isDraft && (depth > maxDepth || progress.nodes >= maxNodes)) return null;
  progress.nodes += 1;

  const node = fieldsOf(value);
  const type = node.type as OrvantaRichNodeType;
  const attributesOf = attributeRules.get(type);
  if (!attributesOf) return null;
  if (type === 'text') return sanitizeText(node.text, node.marks, progress);
  if (leaves.has(type)) return { type };

  const kept = attributesOf(fieldsOf(node.attrs), progress.isDraft);
  if (!kept) return null;
  const attrs = Object.fromEntries(Object.entries(kept).filter(([, value]) => value !== undefined));
  const children: unknown[] = Array.isArray(node.content) ? node.content : [];
  const content = children
    .map((child) => sanitizeNode(child, depth + 1, progress))
    .filter((child) => child !== null);
  return {
    type,
    ...(Object.keys(attrs).length > 0 && { attrs }),
    ...(content.length > 0 && { content }),
  };
}

function sanitizeText(value: unknown, marks: unknown, progress: Progress): OrvantaRichNode {
  const text = cleanString(
    value,
    progress.isDraft ? Infinity : maxCharacters - progress.characters,
  );
  progress.characters += text.length;
  const isMarked = Array.isArray(marks) && marks.length > 0;
  return { type: 'text', text, ...(isMarked && { marks: cleanMarks(marks) }) };
}
