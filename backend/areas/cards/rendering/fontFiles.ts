import type { DrawingPlace } from '../../../../contract/cards/drawing/drawFace';
import { curatedFamily, hasBoldFace } from '../../../../contract/cards/fonts';

/** The first ones lend their letters to what the card's own face lacks. */
export const fontFiles = [
  'noto-sans/400Regular/NotoSans_400Regular.ttf',
  'noto-sans/700Bold/NotoSans_700Bold.ttf',
  'noto-sans-arabic/400Regular/NotoSansArabic_400Regular.ttf',
  'noto-sans-symbols/400Regular/NotoSansSymbols_400Regular.ttf',
  'noto-sans-symbols-2/400Regular/NotoSansSymbols2_400Regular.ttf',
  'caveat/400Regular/Caveat_400Regular.ttf',
  'caveat/700Bold/Caveat_700Bold.ttf',
  'great-vibes/400Regular/GreatVibes_400Regular.ttf',
  'oswald/400Regular/Oswald_400Regular.ttf',
  'oswald/700Bold/Oswald_700Bold.ttf',
  'pacifico/400Regular/Pacifico_400Regular.ttf',
  'playfair-display-sc/400Regular/PlayfairDisplaySC_400Regular.ttf',
  'playfair-display-sc/700Bold/PlayfairDisplaySC_700Bold.ttf',
  'roboto-mono/400Regular/RobotoMono_400Regular.ttf',
  'roboto-mono/700Bold/RobotoMono_700Bold.ttf',
  'share/Share_400Regular.ttf',
  'share/Share_700Bold.ttf',
].map((file) => require.resolve(`@expo-google-fonts/${file}`));

export const usualFamily = 'Noto Sans';

export const letteringOf: DrawingPlace['letteringOf'] = (family, isBold) => {
  const curated = curatedFamily(family);
  const hasFace = !curated || hasBoldFace(curated);
  return {
    fontFamily: curated ?? usualFamily,
    fontWeight: isBold && hasFace ? 'bold' : 'normal',
    isThickened: isBold && !hasFace,
  };
};
