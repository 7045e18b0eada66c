const plainLetterOf: Record<string, string> = { ɓ: 'b', ɗ: 'd', ƙ: 'k', ƴ: 'y' };

/** Lower case, without accents, dots and hooks, which many keyboards lack. */
export const plainLetters = (text: string): string =>
  text
    .toLowerCase()
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .replace(/[ɓɗƙƴ]/g, (letter) => plainLetterOf[letter] ?? letter);

/** Where a text has these letters, however they are written there: each place's start and end. */
export function findPlainLetters(text: string, wanted: string): [start: number, end: number][] {
  // Some letters take two places in the text, such as one with its accent.
  const letters: string[] = [];
  const places: number[] = [];
  let place = 0;
  for (const written of text) {
    for (const letter of plainLetters(written).split('')) {
      letters.push(letter);
      places.push(place);
    }
    place += written.length;
  }
  const plain = letters.join('');
  const plainWanted = plainLetters(wanted);
  const found: [number, number][] = [];
  let at = plainWanted ? plain.indexOf(plainWanted) : -1;
  while (at >= 0) {
    const end = at + plainWanted.length;
    found.push([places[at]!, places[end] ?? text.length]);
    at = plain.indexOf(plainWanted, end);
  }
  return found;
}
