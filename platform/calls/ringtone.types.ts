/** The app's native module for ringing. Older builds may lack functions. */
export interface Ringtone {
  /** Whether calls may cover the lock screen. */
  canUseFullScreenIntent?(): Promise<unknown>;
  openFullScreenIntentSettings?(): Promise<unknown>;
}
