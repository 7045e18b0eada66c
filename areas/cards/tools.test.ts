/*
 * Checks the rules behind a card editor: fonts and their search, steps of number fields, strokes
 * of ink, colour lists and extra fields. The cases call functions with small inputs and compare
 * what comes back, so none depends on another.
 */
import { addField, moveField } from './company/extraFields';
import { resizeColours } from './company/wizard';
import { findFonts, withFavourite } from './fontChoice';
import { bcgAndroidFontFamily, cardLettering } from './fonts';
import { inkPoint, withPoint, withStroke } from './ink';
import { type SteppedField, steppedValue } from './studio/inspector';

test.each<[string | undefined, boolean, string]>([
  [undefined, true, 'BCG_Share'],
  ['serif', true, 'BCG_PlayfairDisplaySC'],
  ['Great Vibes', true, 'BCG_GreatVibes'],
  ['Comic', true, 'sans-serif'],
  ['Caveat', false, 'sans-serif'],
  ['monospace', false, 'monospace'],
])('%s, with the card fonts there: %s, is drawn in %s', (family, isLoaded, expected) => {
  expect(bcgAndroidFontFamily(family, isLoaded)).toBe(expected);
});

test('bold letters come from a face of their own where there is one', () => {
  expect(cardLettering('Share', true, true).fontFamily).toBe('BCG_Share_Bold');
  // There is no bold face to switch to here, so the letters are thickened instead.
  expect(cardLettering('Pacifico', true, true)).toMatchObject({ isThickened: true });
  expect(cardLettering('Share', true, false)).toMatchObject({ fontWeight: 'bold' });
});

const found = (search: Partial<Parameters<typeof findFonts>[0]>) =>
  findFonts({ category: 'All', text: '', favourites: [], ...search }).map(({ name }) => name);

test('fonts are found by name and family, favourites first', () => {
  // Case doesn't count, and Condensed is found by its family, as its name lacks the word.
  expect(found({ text: 'SANS' })).toEqual(['Modern Sans', 'Condensed']);
  expect(found({ text: 'mono', category: 'Monospaced' })).toEqual([
    'Technical Mono',
    'Roboto Mono',
  ]);
  expect(found({ category: 'Condensed', favourites: ['Oswald'] })).toEqual(['Oswald', 'Condensed']);
  const ten = Array.from({ length: 10 }, (_, index) => `Font ${index}`);
  // Ten favourites are the limit: an eleventh leaves the list as it was.
  expect(withFavourite(ten, 'Oswald')).toEqual(ten);
  expect(withFavourite(['Oswald', 'Share'], 'Oswald')).toEqual(['Share']);
});

// Steps stop at the ends of a range: 8 is the smallest font size, and 19.8 gains only 0.2 because
// letter spacing ends at 20.
test.each<[number, SteppedField, 1 | -1, number]>([
  [8, 'fontSize', -1, 8],
  [32, 'fontSize', 1, 34],
  [19.8, 'letterSpacing', 1, 20],
  [0.1, 'letterSpacing', 1, 0.6],
  [0.4, 'curveAmount', 1, 0.5],
  [1, 'inkWidth', -1, 0.5],
])('one step from %d %s by %d leads to %d', (value, field, direction, expected) => {
  expect(steppedValue(value, field, direction)).toBe(expected);
});

test('a finger leaves lines and dots, within the sheet', () => {
  // Points are parts of the sheet: 32 and 18 both give 0.1, so it measures 320 by 180.
  const start = inkPoint(32, 18);
  expect([start, inkPoint(400, -5)]).toEqual([
    [0.1, 0.1],
    [1, 0],
  ]);
  // Half a unit from the last point is too near to be kept, two units are enough.
  expect(withPoint([start], inkPoint(32.5, 18))).toHaveLength(1);
  expect(withPoint([start], inkPoint(34, 18))).toHaveLength(2);
  // A tap becomes a line from the point to itself.
  expect(withStroke([], [start])).toEqual([[start, start]]);
  const full = Array.from({ length: 64 }, () => [start, start]);
  // `toBe` wants the same array back, so a 65th stroke changes nothing.
  expect(withStroke(full, [start, start])).toBe(full);
});

test('more colours fill up, and fewer keep the first ones', () => {
  const two = ['#102B48', '#E9BB68'];
  expect(resizeColours(two, 4)).toEqual([...two, '#4D879D', '#4B5B75']);
  expect(resizeColours(['', '#E9BB68', '#000000'], 2)).toEqual(['#7C9AAE', '#E9BB68']);
});

test('additional fields change places only with their neighbours on the same side', () => {
  const fields = (['phone', 'custom', 'email', 'social'] as const).reduce(addField, []);
  const order = (id: string | undefined, step: 1 | -1) =>
    moveField(fields, id ?? '', step).map(({ kind }) => kind);
  // Custom, just before email, is on the other side, so email stays.
  expect(order(fields[2]?.id, -1)).toEqual(['phone', 'custom', 'email', 'social']);
  expect(order(fields[2]?.id, 1)).toEqual(['phone', 'custom', 'social', 'email']);
});
