import { storedJson } from '@/base/storage/storedKey';
import type { BcgCustomPalette } from './colours/palettes';

// One of each for every person.
export const palettesKey = storedJson<BcgCustomPalette[]>('bcg:palettes:', 'account');
export const favouriteFontsKey = storedJson<string[]>('bcg:font-favorites:', 'account');
