/*
 * Counts a document in two ways: words and characters come from the plain text that the caller
 * passes in, blocks and pictures from a walk through the nodes.
 */
import type { OrvantaRichDocument, OrvantaRichNode, OrvantaRichNodeType } from './records';

export interface DocumentStats {
  words: number;
  characters: number;
  paragraphs: number;
  headings: number;
  tables: number;
  images: number;
}

/**
 * A type without an entry, such as a list or a table row, adds nothing itself, but its children
 * are still visited.
 */
const counted: Partial<Record<OrvantaRichNodeType, keyof DocumentStats>> = {
  paragraph: 'paragraphs',
  code_block: 'paragraphs',
  blockquote: 'paragraphs',
  heading: 'headings',
  table: 'tables',
  inline_image: 'images',
};

export function documentStatsOf(document: OrvantaRichDocument, plainText: string): DocumentStats {
  // Splitting an empty string gives one empty part, which would count as a word; hence the check
  // first.
  const stats: DocumentStats = {
    words: plainText.trim() ? plainText.trim().split(/\s+/).length : 0,
    characters: plainText.length,
    paragraphs: 0,
    headings: 0,
    tables: 0,
    images: 0,
  };
  const count = ({ type, content }: Pick<OrvantaRichNode, 'type' | 'content'>) => {
    const name = counted[type];
    if (name) stats[name] += 1;
    content?.forEach(count);
  };
  count(document);
  return stats;
}
