/*
 * Checks that a stored card is resumed only for its owner, with a usable card id, and within a
 * time limit between 23 and 25 hours.
 */
import { parseBcgResumeIntent, parseBcgResumeSide } from './cardResume';

const owner = '0b0f6a52-7a0e-7c0e-9a3e-2f1f5c8f0a11';
const cardId = '7d9f6a52-7a0e-4c0e-9a3e-2f1f5c8f0a22';
const now = Date.parse('2027-01-02T10:00:00Z');
const hour = 3_600_000;
const intent = { owner, cardId, side: 'back', at: now - 23 * hour };

test.each([
  ['of yesterday', intent, cardId],
  ['of the day before', { ...intent, at: now - 25 * hour }, null],
  ['of tomorrow', { ...intent, at: now + 1 }, null],
  ['of someone else', { ...intent, owner: cardId }, null],
  ['without a card', { ...intent, cardId: 'new' }, null],
])('a card %s', (_, stored, expected) => {
  const text = JSON.stringify(stored);
  expect(parseBcgResumeIntent(owner, text, now)).toBe(expected);
  // Gives null where no card is expected, and otherwise the stored side.
  expect(parseBcgResumeSide(owner, cardId, text, now)).toBe(expected && 'back');
});

test('what cannot be read is no card', () => {
  expect(parseBcgResumeIntent(owner, '{', now)).toBeNull();
  // This text is valid JSON but holds no object, unlike the broken text above.
  expect(parseBcgResumeIntent(owner, 'null', now)).toBeNull();
  // The side is given only for the stored card; here another id is asked for.
  expect(parseBcgResumeSide(owner, owner, JSON.stringify(intent), now)).toBeNull();
});
