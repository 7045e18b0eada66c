/*
 * Checks that each place, cut from the original text, gives the letters as written there, with
 * their accents and hooks.
 */
import { findPlainLetters } from './plainLetters';

test.each([
  ['Ọjà Balógun, oja titun', 'oja', ['Ọjà', 'oja']],
  ['Ọjà'.normalize('NFD'), 'ja', ['jà'.normalize('NFD')]],
  ['Good morning 🙏🏾 Ɓala', 'Bala', ['Ɓala']],
  ['12,500', 'ja', []],
  ['anything', '', []],
])('in "%s", "%s" stands at %j', (text, wanted, found) => {
  expect(findPlainLetters(text, wanted).map((place) => text.slice(...place))).toEqual(found);
});
