/*
 * Offers the fonts a person can choose from, a few generic families followed by the curated ones,
 * and keeps the marked favourites. Stored favourites are filtered against that list when read, so
 * families it lacks drop out. findFonts takes the favourites as an argument and doesn't read the
 * store itself.
 */
import { ownedList } from '@/base/storage/ownedList';
import { BCG_CURATED_FONTS } from '@/contract/cards/fonts';
import { favouriteFontsKey } from './storedKeys';

const BCG_SAFE_FONTS = [
  { family: 'sans-serif', name: 'Modern Sans', category: 'Sans-serif' },
  { family: 'serif', name: 'Classic Serif', category: 'Serif' },
  { family: 'monospace', name: 'Technical Mono', category: 'Monospaced' },
  { family: 'sans-serif-condensed', name: 'Condensed', category: 'Condensed' },
  { family: 'cursive', name: 'Device Cursive', category: 'Handwriting' },
  ...BCG_CURATED_FONTS.map(({ family, name, category }) => ({ family, name, category })),
];

const mostFavourites = 10;

/** Families that the person has marked, in that order. */
export const favouriteFonts = ownedList(favouriteFontsKey, (stored) =>
  stored
    .filter((family): family is string => BCG_SAFE_FONTS.some((font) => font.family === family))
    .slice(0, mostFavourites),
);

/**
 * With ten favourites already marked, an eleventh is cut off again and the list stays as it was;
 * one has to be unmarked first.
 */
export const withFavourite = (families: string[], family: string): string[] =>
  families.includes(family)
    ? families.filter((other) => other !== family)
    : [...families, family].slice(0, mostFavourites);

interface FontSearch {
  category: string;
  text: string;
  favourites: string[];
}

/** What the font browser shows, favourites first. */
export function findFonts({ category, text, favourites }: FontSearch): typeof BCG_SAFE_FONTS {
  // An empty text is included in every name, so it filters nothing.
  const wanted = text.toLowerCase();
  const found = BCG_SAFE_FONTS.filter(
    (font) =>
      (category === 'All' || font.category === category) &&
      `${font.name} ${font.family}`.toLowerCase().includes(wanted),
  );
  const isFavourite = ({ family }: { family: string }) => favourites.includes(family);
  // Both halves keep the order of the font list; the order in which favourites were marked plays
  // no part.
  return [...found.filter(isFavourite), ...found.filter((font) => !isFavourite(font))];
}
