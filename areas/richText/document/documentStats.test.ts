/*
 * Checks the counts on a document with nested blocks, and on one without blocks whose text is only
 * spaces.
 */
import { documentStatsOf } from './documentStats';
import type { OrvantaRichNode } from './records';

const paragraph: OrvantaRichNode = { type: 'paragraph' };

test('a document is counted at any depth', () => {
  const cell: OrvantaRichNode = { type: 'table_cell', content: [paragraph] };
  const stats = documentStatsOf(
    {
      type: 'doc',
      content: [
        { type: 'blockquote', content: [paragraph, paragraph] },
        { type: 'heading' },
        { type: 'table', content: [{ type: 'table_row', content: [cell, cell] }] },
      ],
    },
    'two  words\nthree',
  );
  // The five paragraphs are the quote, the two inside it and one in each cell. Characters include
  // both spaces and the line break: 3 + 2 + 5 + 1 + 5 = 16.
  expect(stats).toEqual({
    words: 3,
    characters: 16,
    paragraphs: 5,
    headings: 1,
    tables: 1,
    images: 0,
  });
  expect(documentStatsOf({ type: 'doc', content: [] }, '   ')).toMatchObject({
    words: 0,
    characters: 3,
  });
});
