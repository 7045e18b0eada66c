/** What a phone knows about itself. */
export interface DeviceHealth {
  /** Such as "WIFI", or "" if unknown. */
  networkType: string;
  /** Null if unknown. */
  batteryPercent: number | null;
  charging: boolean;
  powerSaveMode: boolean;
  /** Android's word for its heat, from "none" to "shutdown". */
  thermalStatus: string;
  bluetoothAvailable: boolean;
  microphonePermission: boolean;
  cameraPermission: boolean;
  /** Whether the app is in the front. */
  appState: string;
}

/** What it tells the others in a call. */
export interface CallHealth extends DeviceHealth {
  /** "good", "poor", "lost" or "unknown". Old versions of the app also say "excellent". */
  internetQuality: string;
}

/** What this phone remembers of another one. */
export interface PeerHealth extends CallHealth {
  /** In this phone's time, or 0. */
  lastSeenAt: number;
  mobileCallAt: number;
  /** The last values that weren't unknown. */
  knownNetwork: string;
  knownQuality: string;
  /** The lowest percentage that a notice was about: 15, 5 or null. */
  batteryNotice: number | null;
}
