import { readdirSync } from 'node:fs';
import { join } from 'node:path';

import type { DrawingPlace } from '../../../../contract/cards/drawing/place';
import { BCG_CURATED_FONTS, curatedFamily, hasBoldFace } from '../../../../contract/cards/fonts';

/** They lend their letters to what the card's own face lacks. */
const packagedFiles = [
  'noto-sans/400Regular/NotoSans_400Regular.ttf',
  'noto-sans/700Bold/NotoSans_700Bold.ttf',
  'noto-sans-arabic/400Regular/NotoSansArabic_400Regular.ttf',
  'noto-sans-symbols/400Regular/NotoSansSymbols_400Regular.ttf',
  'noto-sans-symbols-2/400Regular/NotoSansSymbols2_400Regular.ttf',
  'great-vibes/400Regular/GreatVibes_400Regular.ttf',
].map((file) => require.resolve(`@expo-google-fonts/${file}`));

/** Emoji, and the card fonts that have got the letters of Nigeria's languages, under new names. */
const ownFolder = join(__dirname, '../../../../assets/card-fonts');
const ownFiles = readdirSync(ownFolder).filter((name) => name.endsWith('.ttf'));

export const fontFiles = [...packagedFiles, ...ownFiles.map((name) => join(ownFolder, name))];

type CuratedFont = (typeof BCG_CURATED_FONTS)[number];

const faceOf = ({ family, category }: CuratedFont) =>
  family === 'Great Vibes' ? family : `Orvanta ${category}`;

/** The family that a face of the drawing stands for. */
export const familyOfFace = (face: string): string =>
  BCG_CURATED_FONTS.find((font) => faceOf(font) === face)?.family ?? face;

export const usualFamily = 'Noto Sans';

export const letteringOf: DrawingPlace['letteringOf'] = (family, isBold) => {
  const curated = curatedFamily(family);
  const font = BCG_CURATED_FONTS.find(({ family: name }) => name === curated);
  const hasFace = !curated || hasBoldFace(curated);
  return {
    fontFamily: font ? faceOf(font) : usualFamily,
    fontWeight: isBold && hasFace ? 'bold' : 'normal',
    isThickened: isBold && !hasFace,
  };
};
