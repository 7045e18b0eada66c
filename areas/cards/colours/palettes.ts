/*
 * Computes and checks six-digit colours, and keeps a person's named palettes within fixed limits.
 * Hues become channels and channels become uppercase hex, which yields the grid once, when the
 * module loads. The functions that add a colour return new lists and leave their input alone, so a
 * caller has to store the result. Stored palettes pass through readPalettes, which applies the
 * same limits again.
 */
import { ownedList } from '@/base/storage/ownedList';
import { type BcgCustomPalette, palettesKey } from '../storedKeys';

export const builtInPalettes: BcgCustomPalette[] = [
  { name: 'Professional', colors: ['#102A43', '#FFFFFF', '#3282B8', '#E7EEF5', '#52667A'] },
  { name: 'Corporate', colors: ['#092D4E', '#0069A6', '#F2F6FA', '#B1C9D9', '#183F5B'] },
  { name: 'Luxury', colors: ['#101014', '#D6AD60', '#FFF9EF', '#563D32', '#8C7D6B'] },
  { name: 'Artistic', colors: ['#663399', '#FF637D', '#F9BF3B', '#36C9C6', '#1A1A40'] },
];

export const isColour = (text: string): boolean => /^#[\da-f]{6}$/i.test(text);

/**
 * Clamps and rounds before it pads to two digits, so 7.65 becomes 08 and 300 becomes FF.
 */
const toHex = (channel: number) =>
  Math.round(Math.min(255, Math.max(0, channel)))
    .toString(16)
    .padStart(2, '0')
    .toUpperCase();

export const fromChannels = (channels: number[]): string => `#${channels.map(toHex).join('')}`;

/** Red, green and blue; black for what is no colour yet. */
export const channelsOf = (colour: string): [number, number, number] =>
  [1, 3, 5].map((start) =>
    isColour(colour) ? Number.parseInt(colour.slice(start, start + 2), 16) : 0,
  ) as [number, number, number];

/**
 * Takes the hue in degrees and the other two from 0 to 1. For 0, 0.85 and 0.2 the strength is
 * 0.17: red gets 255 × 0.37, about 94, green and blue 255 × 0.03, about 8, which makes #5E0808.
 */
function fromHsl(hue: number, saturation: number, lightness: number): string {
  const strength = saturation * Math.min(lightness, 1 - lightness);
  const channels = [0, 8, 4].map((offset) => {
    const k = (offset + hue / 30) % 12;
    return 255 * (lightness - strength * Math.max(-1, Math.min(k - 3, 9 - k, 1)));
  });
  return fromChannels(channels);
}

/** Twelve hues across, from dark to light downwards. */
export const visualColours: string[] = Array.from({ length: 84 }, (_, place) =>
  fromHsl(30 * (place % 12), 0.85, 0.2 + 0.105 * Math.floor(place / 12)),
);

const mostPalettes = 16;
const mostColours = 16;
const longestName = 32;
const mostRecent = 12;

/** The palettes with one more colour in the one of this name, which is new if need be. */
export function withSavedColour(
  palettes: BcgCustomPalette[],
  name: string,
  colour: string,
): BcgCustomPalette[] {
  // Trimmed and cut before the search, so that a long name finds the palette it was saved under.
  const wanted = name.trim().slice(0, longestName);
  const color = colour.toUpperCase();
  if (!palettes.some((palette) => palette.name === wanted)) {
    return [...palettes, { name: wanted, colors: [color] }].slice(-mostPalettes);
  }
  // A colour that is already there keeps its place; a new one goes last, and a seventeenth pushes
  // out the first.
  return palettes.map((palette) =>
    palette.name === wanted && !palette.colors.includes(color)
      ? { ...palette, colors: [...palette.colors, color].slice(-mostColours) }
      : palette,
  );
}

/**
 * Here a repeated colour moves to the front instead, and a thirteenth falls off the end.
 */
export const withRecent = (recent: string[], colour: string): string[] =>
  [colour, ...recent.filter((other) => other !== colour)].slice(0, mostRecent);

/** What is left of a stored list once everything unusable is gone. */
const readPalettes = (stored: unknown[]): BcgCustomPalette[] =>
  stored
    .flatMap((entry) => {
      // A null entry becomes an empty object, which the check for a name then drops. A palette
      // with some bad colours loses just those.
      const { name, colors } = (entry ?? {}) as Partial<BcgCustomPalette>;
      if (typeof name !== 'string' || !Array.isArray(colors)) return [];
      const valid = colors.filter((colour) => typeof colour === 'string' && isColour(colour));
      return [{ name: name.slice(0, longestName), colors: valid.slice(0, mostColours) }];
    })
    .slice(0, mostPalettes);

/** The person's own palettes, on this phone only. */
export const customPalettes = ownedList(palettesKey, readPalettes);
