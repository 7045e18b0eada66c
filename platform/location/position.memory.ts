import type { Positioning } from './position.types';

/** Unit tests say where the phone is, and whether the app may know. */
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
