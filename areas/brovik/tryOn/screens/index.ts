/*
 * Registers the full screen for individuals and the entry card for the client home.
 */
import type { RoomScreens } from '../../workspace/screens/roomScreens';
import { TryOnEntry } from './TryOnEntry';
import { TryOnScreen } from './TryOnScreen';

export const tryOnScreens: RoomScreens = {
  individual: { tamsel2m: TryOnScreen },
  clientHomeSection: TryOnEntry,
};
