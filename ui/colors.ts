const hex = (value: number) => Math.round(value).toString(16).padStart(2, '0');

/** Makes #RRGGBB translucent: 0 is invisible, 1 is solid. */
export function translucent(color: string, opacity: number): string {
  return color + hex(opacity * 255);
}
