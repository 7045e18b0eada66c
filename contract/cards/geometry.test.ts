/*
 * Checks the card geometry on a card of 1050 by 600 units: where elements lie, where new ones go,
 * how a drag scales and which element a touch reaches. `cardWith` wraps bare elements in a
 * document for the geometry functions, so the expected numbers follow from that size, the font
 * size of 32 and the constants in the geometry module.
 */
import type { BcgCardDocument, BcgCardElement, BcgTextElement } from './document';
import {
  boundsOnCard,
  dragDeltaToCard,
  drawnBox,
  findElementPlacement,
  hitTestCard,
  outerBox,
  textLines,
} from './geometry';

const layer = { id: 'base', name: 'Base', visible: true, locked: false };
const text = { id: 'text', kind: 'text', layerId: 'base', text: 'Your text', fontSize: 32 };
const shape = { id: 'shape', kind: 'shape', layerId: 'base', shape: 'rect', fill: '#000000' };

/**
 * Both sides share one face object. Elements come in as plain objects and the cast hides their
 * type, so the compiler won't notice a missing field that the geometry reads.
 */
function cardWith(...elements: object[]): BcgCardDocument {
  const face = { background: '#FFFFFF', layers: [layer], groups: [], elements };
  return {
    dimensions: { width: 1050, height: 600, unit: 'px' },
    faces: { front: face, back: face },
  } as unknown as BcgCardDocument;
}

const relative = { ...shape, coordinateMode: 'relative', x: 0.5, y: 0.25 };

// Nine letters give 9 * 32 * 0.58 = 167.04 by 32 * 1.3 = 41.6. Fractions scale with the card, as
// in 0.5 * 1050 = 525, but an estimated height stays at 70.
test.each<[string, object, object]>([
  ['a text without size', { ...text, x: 1, y: 2 }, { x: 1, y: 2, width: 167.04, height: 41.6 }],
  ['a shape without size', { ...shape, x: 1, y: 2 }, { x: 1, y: 2, width: 70, height: 70 }],
  ['fractions', { ...relative, width: 0.2 }, { x: 525, y: 150, width: 210, height: 70 }],
])('%s has its place on the card', (_, element, box) => {
  expect(boundsOnCard(element as BcgCardElement, cardWith())).toEqual(box);
});

test('a new element keeps clear of the others', () => {
  const placed = (...elements: object[]) =>
    findElementPlacement(cardWith(...elements), 'front', 'shape');
  expect(placed()).toEqual({ x: 47, y: 47 });
  // The margin is 1050 * 0.045, rounded to 47. With the left column taken, the middle one starts
  // at (1050 - 220) / 2 = 415.
  expect(placed({ ...shape, x: 47, y: 47, width: 220, height: 90 })).toEqual({ x: 415, y: 47 });

  const texts: object[] = [];
  // A text goes below the lowest baseline, by its height of 42 and 16 more: 89 + 58 = 147.
  for (const baseline of [89, 147, 205]) {
    const place = findElementPlacement(cardWith(...texts), 'front', 'text');
    expect(place).toEqual({ x: 47, y: baseline });
    texts.push({ ...text, ...place });
  }
});

test('a full card takes one more in its last place', () => {
  const full = cardWith({ ...shape, x: 0, y: 0, width: 1050, height: 600 });
  // Rows start at 47 and step by 90 + 16; 365 is the last one up to 600 - 47 - 90 = 463.
  expect(findElementPlacement(full, 'front', 'shape')).toEqual({ x: 783, y: 365 });
});

test("a finger's way becomes one on the card", () => {
  expect(dragDeltaToCard(31, -17, 620, 354.29, cardWith())).toEqual({ dx: 52.5, dy: -28.79 });
  expect(() => dragDeltaToCard(1, 1, 0, 300, cardWith())).toThrow('Invalid card canvas drag');
});

/** On a view of the card's own size. */
const hit = (x: number, y: number, ...elements: object[]) =>
  hitTestCard(cardWith(...elements), 'front', x, y, 1050, 600);

test.each<[string, object, [number, number], [number, number]]>([
  ['from its start', {}, [505, 292], [495, 292]],
  ['around its middle', { textAlign: 'center' }, [450, 292], [570, 292]],
  ['up to its end', { textAlign: 'right' }, [495, 292], [512, 292]],
  ['turned upright', { rotation: 90 }, [560, 240], [510, 290]],
  ['one letter below the other', { textLayout: 'vertical' }, [508, 600], [540, 400]],
])('a text is touched where it is drawn: %s', (_, look, on, beside) => {
  const element = { ...text, x: 500, y: 300, ...look };
  expect(hit(...on, element)).toBe('text');
  expect(hit(...beside, element)).toBeUndefined();
});

test('marks stay with their letters in a column', () => {
  const text = { text: 'Ṣẹ́👩🏽‍🔧🇳🇬', textLayout: 'vertical' } as BcgTextElement;
  expect(textLines(text)).toEqual(['Ṣ', 'ẹ́', '👩🏽‍🔧', '🇳🇬']);
});

test('what lies on top is touched first, and thin things take nothing from words', () => {
  const card = { ...shape, x: 0, y: 0, width: 1050, height: 600 };
  const words = { ...text, x: 100, y: 100 };
  const line = { ...shape, id: 'line', shape: 'line', x: 100, y: 104, width: 300, height: 0.5 };
  // The line is only 0.5 high but can be touched within 12 units of its middle, 104.25. At 98 that
  // is merely near, while the words span 76 to 106.4 and win; at 110 they are missed.
  expect(hit(110, 98, card, words, line)).toBe('text');
  expect(hit(110, 110, card, words, line)).toBe('line');
  expect(hit(300, 98, card, words, line)).toBe('line');
  expect(hit(300, 300, card, words, line)).toBe('shape');
  expect(hit(300, 300, words, { ...card, visible: false })).toBeUndefined();
  expect(hit(1051, 300, card)).toBeUndefined();
});

test('what is turned lies within its outer box', () => {
  const element = { ...shape, x: 100, y: 100, width: 200, height: 40, rotation: 90 };
  const outer = outerBox(element as BcgCardElement, cardWith());
  // Turned about (200, 120), the box runs from 180 to 220 across. The cosine of 90 degrees isn't
  // exactly 0 in floating point, hence the loose comparison.
  expect(outer.x).toBeCloseTo(180);
  expect(outer.height).toBeCloseTo(200);
  const upright = { ...text, x: 100, y: 100 } as BcgCardElement;
  expect(outerBox(upright, cardWith())).toEqual(drawnBox(upright, cardWith()));
});
