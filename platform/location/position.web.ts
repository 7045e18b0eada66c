import type { Positioning } from './position.types';

const read = (options: PositionOptions) =>
  new Promise<GeolocationPosition>((resolve, reject) => {
    navigator.geolocation.getCurrentPosition(resolve, reject, {
      enableHighAccuracy: true,
      ...options,
    });
  });

/** A device that doesn't move may give no new reading for minutes. Then the last one is used. */
const readNewest = () =>
  read({ maximumAge: 0, timeout: 1000 }).catch((error: GeolocationPositionError) => {
    if (error.code !== GeolocationPositionError.TIMEOUT) throw error;
    return read({ maximumAge: 30_000, timeout: 20_000 });
  });

export const position: Positioning = {
  async requestPermission() {
    const known = await navigator.permissions.query({ name: 'geolocation' }).catch(() => null);
    if (known?.state === 'granted') return true;
    // Browsers ask for permission at the first reading.
    const failure = await readNewest().then(
      () => null,
      (error: GeolocationPositionError) => error.code,
    );
    return failure !== GeolocationPositionError.PERMISSION_DENIED;
  },
  async read() {
    const { coords, timestamp } = await readNewest().catch(() => {
      throw new Error('Your position could not be found. Check that location is switched on.');
    });
    const { latitude, longitude, accuracy } = coords;
    return { latitude, longitude, accuracy, time: timestamp, isMocked: false };
  },
};
