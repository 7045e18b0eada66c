/** What brought the app to the front. A build may lack any part of it, and nothing in it has been checked. */
export interface LaunchIntents {
  /** What another app shared into this one. */
  getShareIntent?(): Promise<unknown>;
  /** The data of the notification that opened the app, which is then forgotten. */
  consumeLaunchIntentData?(): Promise<unknown>;
}
