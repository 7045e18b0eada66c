/*
 * Gives unit tests a granted permission and a fixed position with the current time.
 */
import type { Positioning } from './position.types';

/** Set by unit tests. */
export const position: Positioning = {
  requestPermission: async () => true,
  read: async () => ({
    latitude: 0,
    longitude: 0,
    accuracy: 10,
    time: Date.now(),
    isMocked: false,
  }),
};
