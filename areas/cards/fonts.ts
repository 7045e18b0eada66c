import type { Lettering } from '@/contract/cards/drawing/place';
import { BCG_CURATED_FONTS, curatedFamily, hasBoldFace } from '@/contract/cards/fonts';

const deviceFamilies = ['serif', 'monospace'];

/** The name that the phone knows a family by. Until the card fonts are there, only its own count. */
export function bcgAndroidFontFamily(family: string | undefined, isLoaded: boolean): string {
  if (!isLoaded) return family && deviceFamilies.includes(family) ? family : 'sans-serif';
  const curated = curatedFamily(family);
  return BCG_CURATED_FONTS.find((font) => font.family === curated)?.androidFamily ?? 'sans-serif';
}

/** Bold letters are a face of their own, not thickened ones: these would be wider in the files. */
const boldName = (androidFamily: string) => `${androidFamily}_Bold`;

export function cardLettering(
  family: string | undefined,
  isBold: boolean,
  isLoaded: boolean,
): Lettering {
  const fontFamily = bcgAndroidFontFamily(family, isLoaded);
  const curated = isLoaded ? curatedFamily(family) : null;
  if (!isBold) return { fontFamily, fontWeight: 'normal' };
  if (!curated) return { fontFamily, fontWeight: 'bold' };
  return hasBoldFace(curated)
    ? { fontFamily: boldName(fontFamily), fontWeight: 'normal' }
    : { fontFamily, fontWeight: 'normal', isThickened: true };
}
