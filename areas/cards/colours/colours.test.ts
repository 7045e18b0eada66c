/*
 * Checks the colour grid, the limits on saved palettes, and what a typed gradient must satisfy to
 * be read. The palette case feeds each result into the next call, so its steps depend on their
 * order. The gradient table starts from a fresh valid draft each time, changes at most one thing
 * and looks at whether the draft can still be read.
 */
import { type GradientDraft, gradientDraft, readGradient, withStop } from './gradient';
import { customPalettes, visualColours, withRecent, withSavedColour } from './palettes';

test('the grid runs through all hues, from dark to light', () => {
  // Place 11 ends the first row, at hue 330 and lightness 0.2; the last one ends the seventh row,
  // at lightness 0.83.
  const [first, last, end] = [visualColours[0], visualColours[11], visualColours.at(-1)];
  expect([first, last, end, visualColours.length]).toEqual(['#5E0808', '#5E0833', '#F8AFD4', 84]);
});

test('a palette keeps its newest colours, and the phone the newest palettes', () => {
  let palettes = withSavedColour([], ' Brand ', '#aabbcc');
  palettes = withSavedColour(palettes, 'Brand', '#AABBCC');
  expect(palettes).toEqual([{ name: 'Brand', colors: ['#AABBCC'] }]);
  // With #AABBCC already there, sixteen more make seventeen, so the oldest drops out.
  for (const colour of visualColours.slice(0, 16)) {
    palettes = withSavedColour(palettes, 'Brand', colour);
  }
  expect(palettes[0]?.colors).toEqual(visualColours.slice(0, 16));
  for (let number = 0; number < 16; number++) {
    palettes = withSavedColour(palettes, `Palette ${number}`, '#000000');
  }
  expect([palettes.length, palettes[0]?.name]).toEqual([16, 'Palette 0']);
  expect(withRecent(['#000000', '#FFFFFF'], '#FFFFFF')).toEqual(['#FFFFFF', '#000000']);
});

test('two panels that save at once both keep their colour', async () => {
  // Hands over a function rather than a finished list, so that the second save can build on the
  // result of the first.
  const save = (name: string) =>
    customPalettes.change('ann', (palettes) => withSavedColour(palettes, name, '#000000'));
  await Promise.all([save('One'), save('Two')]);
  expect((await customPalettes.load('ann')).map(({ name }) => name)).toEqual(['One', 'Two']);
});

const edited = (change: (draft: GradientDraft) => void) => {
  const draft = gradientDraft();
  change(draft);
  return readGradient(draft) !== null;
};
const setStop = (index: number, part: object) => (draft: GradientDraft) =>
  Object.assign(draft.stops[index] ?? {}, part);

// Places may repeat but not go back: 0, 0, 1 passes, while 0, 0.5, 0.2 does not.
test.each<[string, (draft: GradientDraft) => void, boolean]>([
  ['as it begins', () => {}, true],
  ['with two stops at one place', setStop(1, { offset: '0' }), true],
  ['with a stop before the last one', setStop(2, { offset: '0.2' }), false],
  ['with a word for a place', setStop(1, { offset: 'half' }), false],
  ['with a colour by name', setStop(0, { color: 'red' }), false],
  ['turned all the way back', (draft) => Object.assign(draft, { angle: '-360' }), true],
  ['turned too far', (draft) => Object.assign(draft, { angle: '361' }), false],
])('a gradient %s', (_, change, expected) => {
  expect(edited(change)).toBe(expected);
});

test('a new stop comes last, up to eight of them', () => {
  let draft = withStop(gradientDraft());
  expect(draft.stops.at(-1)).toEqual({ color: '#FFFFFF', offset: '1', opacity: '1' });
  // There are four stops by now, so the first four rounds fill the draft and the other five change
  // nothing.
  for (let more = 0; more < 9; more++) draft = withStop(draft);
  expect(draft.stops).toHaveLength(8);
});
