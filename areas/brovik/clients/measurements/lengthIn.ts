/**
 * Reads a typed length by adding a whole part and a fraction, either of which may be absent.
 */
const fractions: Readonly<Record<string, number>> = {
  ...{ '¼': 0.25, '½': 0.5, '¾': 0.75 },
  ...{ '⅛': 0.125, '⅜': 0.375, '⅝': 0.625, '⅞': 0.875 },
};

const pattern = /^(\d+(?:[.,]\d+)?)?(?:\s*([¼½¾⅛⅜⅝⅞])|(?:^|\s+)(\d)\/(\d))?$/;

/** "42", "42.5", "42,5", "44½" and "44 1/2" are numbers. Null for anything else. */
export function lengthIn(typed: string): number | null {
  const text = typed.trim();
  const [found, whole = '0', symbol = '', top = 0, bottom = 1] = pattern.exec(text) ?? [];
  // Empty text fits the pattern with an empty match, so it gives null too.
  if (!found) return null;
  // "44 1/2" gives 44 + 1 / 2 = 44.5; without a fraction, 0 / 1 adds nothing.
  return Number(whole.replace(',', '.')) + (fractions[symbol] ?? Number(top) / Number(bottom));
}
