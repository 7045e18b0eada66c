/** A word that is written small throughout: "iOS" is none. */
const smallWord = /^\p{Ll}[\p{Ll}\p{M}'’-]*(?![\p{L}\d])/u;

/** With a capital and a full stop, as people leave them out of short answers. */
export function sentenceOf(text: string): string {
  const trimmed = text.trim();
  if (!trimmed) return '';
  const [first = '', ...rest] = trimmed;
  const begun = smallWord.test(trimmed) ? first.toUpperCase() + rest.join('') : trimmed;
  return /[.!?…]$/.test(begun) ? begun : `${begun}.`;
}

/** For the middle of a sentence: without the full stop that people end their answers with. */
export const withoutStop = (text: string): string => text.trim().replace(/\s*\.$/, '');
