/** The app's own Android module for ringing. A build may lack any part of it. */
export interface Ringtone {
  /** Whether calls may cover the lock screen. */
  canUseFullScreenIntent?(): Promise<unknown>;
  openFullScreenIntentSettings?(): Promise<unknown>;
}
