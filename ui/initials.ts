/** The letters that stand for a person without a picture. */
export function initials(name: string): string {
  const words = name.split(' ').filter((word) => word !== '&');
  // By characters, not code units, which would split an emoji.
  const letters = words.map((word) => [...word][0] ?? '');
  return [...letters.join('').toUpperCase()].slice(0, 2).join('') || '??';
}

/** The hue behind a person's initials, always the same for one id. */
export function avatarHue(id: string): number {
  let hue = 0;
  for (let i = 0; i < id.length; i++) hue = (hue * 31 + id.charCodeAt(i)) % 360;
  return hue;
}
