/** The fonts that both app and server have, so that a card looks alike everywhere. */
export const BCG_CURATED_FONTS = [
  font('Caveat', 'Handwriting', 'BCG_Caveat'),
  font('Great Vibes', 'Calligraphy', 'BCG_GreatVibes'),
  font('Pacifico', 'Script', 'BCG_Pacifico'),
  font('Playfair Display SC', 'Display', 'BCG_PlayfairDisplaySC'),
  font('Share', 'Sans-serif', 'BCG_Share'),
  font('Oswald', 'Condensed', 'BCG_Oswald'),
  font('Roboto Mono', 'Monospaced', 'BCG_RobotoMono'),
] as const;

function font<Family extends string>(family: Family, category: string, androidFamily: string) {
  return { family, name: family, category, androidFamily, license: 'OFL-1.1' };
}

type CuratedFamily = (typeof BCG_CURATED_FONTS)[number]['family'];

/** What stands for the families that every device has under another face. */
const curatedForGeneric = new Map<string, CuratedFamily>([
  ['sans-serif', 'Share'],
  ['serif', 'Playfair Display SC'],
  ['monospace', 'Roboto Mono'],
  ['sans-serif-condensed', 'Oswald'],
  ['cursive', 'Caveat'],
]);

/** These have no bold face of their own: their letters get a thin outline instead. */
const onlyRegular = new Set<string>(['Great Vibes', 'Pacifico']);

export const bcgIsCuratedFont = (family: string): family is CuratedFamily =>
  BCG_CURATED_FONTS.some((font) => font.family === family);

export const hasBoldFace = (family: CuratedFamily): boolean => !onlyRegular.has(family);

/** The face that a card's text is drawn with, or null for one that only the device may know. */
export function curatedFamily(family: string | undefined): CuratedFamily | null {
  const name = family || 'sans-serif';
  return bcgIsCuratedFont(name) ? name : (curatedForGeneric.get(name) ?? null);
}
