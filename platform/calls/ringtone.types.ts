/** The app's own Android module for ringing. A build may lack any part of it. */
export interface Ringtone {
  /** Whether calls may cover the lock screen. */
  canUseFullScreenIntent?(): Promise<unknown>;
  openFullScreenIntentSettings?(): Promise<unknown>;
  /** "custom" or "vibrate". Android rings by itself when a call comes in. */
  setIncomingRingtonePreference?(mode: string, uri: string, title: string): Promise<unknown>;
  /** For the browser. Android rings by itself. */
  startRingtone?(): Promise<unknown>;
  stopRingtone?(): Promise<unknown>;
}
