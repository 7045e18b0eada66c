import { storedJson, storedText } from '@/base/storage/storedKey';

export interface BcgCustomPalette {
  name: string;
  /** Oldest first. */
  colors: string[];
}

// Each person who uses the phone has entries of their own.
/** The id of the card that is shared first. */
export const defaultCardKey = storedText('bcg:default-card:', 'account');
/** The ids of contacts whose cards are hidden. */
export const ignoredCardsKey = storedJson<string[]>('bcg:ignored-received:', 'account');
export const palettesKey = storedJson<BcgCustomPalette[]>('bcg:palettes:', 'account');
export const favouriteFontsKey = storedJson<string[]>('bcg:font-favorites:', 'account');
