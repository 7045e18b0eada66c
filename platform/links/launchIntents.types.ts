/** What opened the app. Older builds may lack functions, and the results are unchecked. */
export interface LaunchIntents {
  /** Content shared by another app. */
  getShareIntent?(): Promise<unknown>;
  /** The data of the notification that opened the app. Returned only once. */
  consumeLaunchIntentData?(): Promise<unknown>;
}
