/*
 * Checks two pure functions behind the editor's controls: the one that predicts the selection
 * state a command will lead to, before the page reports it, and the one that picks a single font
 * name from the page's text. Each row of the tables is one case with its input and expected
 * result.
 */
import type { Fields } from '@/base/fields';
import { currentFontName } from './currentFont';
import type { RichEditorSelectionState } from './messages';
import { optimisticSelectionForCommand } from './optimisticSelection';

// Rows hold the state before, the command, its payload and the expected fields. They cover formats
// that exclude each other, such as superscript and subscript, an empty colour that changes
// nothing, and "undo", whose outcome isn't predicted.
test.each<[RichEditorSelectionState, string, Fields | undefined, RichEditorSelectionState]>([
  [{ bold: true }, 'toggleBold', undefined, { bold: false }],
  [{ subscript: true }, 'toggleSuperscript', undefined, { superscript: true, subscript: false }],
  [{ superscript: true, subscript: false }, 'toggleSuperscript', undefined, { subscript: false }],
  [{}, 'toggleOrderedList', undefined, { orderedList: true, bulletList: false }],
  [{ color: '#111111' }, 'setColor', { color: '' }, { color: '#111111' }],
  [
    { highlightColor: '#FFF59D' },
    'toggleHighlight',
    { color: '#FFE082' },
    { highlightColor: '#FFE082' },
  ],
  [{ alignLeft: true }, 'setTextAlign', { align: 'right' }, { alignLeft: false, alignRight: true }],
  [
    { heading1: true },
    'applyNamedStyle',
    { style: 'title' },
    { heading1: false, codeBlock: false },
  ],
  [
    { paragraphSpacingBefore: 4 },
    'setParagraphSpacingBefore',
    { spacing: 8 },
    { paragraphSpacingBefore: 8 },
  ],
  [
    { italic: true, alignRight: true },
    'clearFormatting',
    undefined,
    { italic: false, alignRight: true },
  ],
  [{ bold: true }, 'undo', undefined, { bold: true }],
])('with %j, %s %j will show %j', (before, command, payload, expected) => {
  // Compares only the listed fields, so further ones in the result don't fail a row.
  expect(optimisticSelectionForCommand(before, command, payload)).toMatchObject(expected);
});

test.each([
  [undefined, 'Inter'],
  ['"JetBrains Mono", monospace', 'JetBrains Mono'],
  ["'Open Sans'", 'Open Sans'],
  [' , serif', 'Inter'],
])('the font of %j is %s', (fontFamily, expected) => {
  // Quotes go first, then the part before the first comma is trimmed: " , serif" leaves nothing
  // there and falls back to "Inter".
  expect(currentFontName({ fontFamily })).toBe(expected);
});
