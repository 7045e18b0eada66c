export interface Position {
  latitude: number;
  longitude: number;
  /** In metres, where the device can tell. */
  accuracy: number | null;
  /** When the device was there, in milliseconds. */
  time: number;
  /** Another app pretends that the device is there. */
  isMocked: boolean;
}

export interface Positioning {
  /** Asks the person where it must. Resolves to whether the app may know the position. */
  requestPermission(): Promise<boolean>;
  /** A new reading, as exact as the device can. It takes as long as it takes. */
  read(): Promise<Position>;
}
