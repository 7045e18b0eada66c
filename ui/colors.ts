/** The red, green and blue of #RRGGBB, from 0 to 255. */
export const channels = (color: string): number[] =>
  [1, 3, 5].map((at) => Number.parseInt(color.slice(at, at + 2), 16));
const hex = (value: number) => Math.round(value).toString(16).padStart(2, '0');

/** Makes #RRGGBB translucent: 0 is invisible, 1 is solid. */
export function translucent(color: string, opacity: number): string {
  return color + hex(opacity * 255);
}
