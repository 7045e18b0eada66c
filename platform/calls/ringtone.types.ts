/** The app's own Android module for ringing. A build may lack any part of it. */
export interface Ringtone {
  /** Whether calls may cover the lock screen. */
  canUseFullScreenIntent?(): Promise<unknown>;
  openFullScreenIntentSettings?(): Promise<unknown>;
  /** "custom" or "vibrate". Android rings by itself when a call comes in. */
  setIncomingRingtonePreference?(mode: string, uri: string, title: string): Promise<unknown>;
  /** Lets people choose one of Android's ringtones: `{ uri, title }`, without a uri if they cancel. */
  pickRingtone?(uri: string): Promise<unknown>;
  /** Where Android has the sound of chat notifications. */
  openChatMessageNotificationSettings?(): Promise<unknown>;
  /** Sound and vibration, while the app's own ringing screen shows. Before that, Android rings by itself. */
  startRingtone?(): Promise<unknown>;
  stopRingtone?(): Promise<unknown>;
}
