export interface Position {
  latitude: number;
  longitude: number;
  /** In metres, if the device knows it. */
  accuracy: number | null;
  /** The time of the reading, in milliseconds. */
  time: number;
  /** The position was faked by another app. */
  isMocked: boolean;
}

export interface Positioning {
  /** Asks the person if necessary. True if the app may read the position. */
  requestPermission(): Promise<boolean>;
  /** A new reading with the device's best accuracy. May take long. */
  read(): Promise<Position>;
}
