/*
 * Asks for the location permission and takes readings through `expo-location`, reshaped to the
 * fields of `Position`.
 */
import {
  Accuracy,
  getCurrentPositionAsync,
  requestForegroundPermissionsAsync,
} from 'expo-location';

import type { Positioning } from './position.types';

export const position: Positioning = {
  requestPermission: async () => (await requestForegroundPermissionsAsync()).granted,
  async read() {
    const { coords, timestamp, mocked } = await getCurrentPositionAsync({
      accuracy: Accuracy.Highest,
    });
    const { latitude, longitude, accuracy } = coords;
    // A missing `mocked` counts as false, so `isMocked` is a plain boolean.
    return { latitude, longitude, accuracy, time: timestamp, isMocked: mocked === true };
  },
};
