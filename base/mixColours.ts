/** The red, green and blue of #RRGGBB, from 0 to 255. */
export const channelsOf = (colour: string): number[] =>
  [1, 3, 5].map((start) => Number.parseInt(colour.slice(start, start + 2), 16));

/**
 * The colour between two others, all as #RRGGBB; a share of 0 gives the first. It is also the solid
 * colour that the second one gives over the first, with the share as its opacity.
 */
export function mixColours(from: string, to: string, share: number): string {
  const start = channelsOf(from);
  const mixed = channelsOf(to).map((value, index) => {
    const below = start[index] ?? 0;
    return Math.round(below + (value - below) * share)
      .toString(16)
      .padStart(2, '0');
  });
  return `#${mixed.join('').toUpperCase()}`;
}
