import type { BcgTextElement } from '../document';
import { curatedFamily, hasBoldFace } from '../fonts';
import { glyphWidths } from './glyphWidths';

const firstCode = ' '.charCodeAt(0);
/** Accents, and what joins or colours emoji: they take no room of their own. */
const marks = /[\u0300-\u036f\u200d\ufe0f]|[\u{1f3fb}-\u{1f3ff}]/gu;
/** Of what the tables don't know, in thousandths of the font size. */
const usualWidth = 600;
const symbolWidth = 1000;
const emojiWidth = 1245;

const isEmoji = (character: string) => /^[\u{1f000}-\u{1faff}]/u.test(character);

export const isSymbol = (character: string): boolean =>
  /^[\u2190-\u2bff]/.test(character) || isEmoji(character);

function widthOfOther(character: string): number {
  if (isEmoji(character)) return emojiWidth;
  return isSymbol(character) ? symbolWidth : usualWidth;
}

const tables = new Map<string, number[]>();

function tableOf(face: string): number[] {
  let table = tables.get(face);
  if (!table) {
    table = (glyphWidths[face] ?? '').split(' ').map(Number);
    tables.set(face, table);
  }
  return table;
}

type Lettering = Pick<BcgTextElement, 'fontSize' | 'fontFamily' | 'fontWeight' | 'letterSpacing'>;

/** How long one line of text gets. Letters that come close to each other are not considered. */
export function textWidth(line: string, lettering: Lettering): number {
  const family = curatedFamily(lettering.fontFamily) ?? 'Share';
  const isBold = lettering.fontWeight === 'bold' && hasBoldFace(family);
  const table = tableOf(isBold ? `${family} bold` : family);
  // An accent stands above or below its letter, not beside it.
  const letters = [...line.normalize('NFD').replace(marks, '')];
  const widthOf = (letter: string) =>
    table[letter.charCodeAt(0) - firstCode] ?? widthOfOther(letter);
  const sum = letters.reduce((total, letter) => total + widthOf(letter), 0);
  return (sum / 1000) * lettering.fontSize + letters.length * (lettering.letterSpacing ?? 0);
}
