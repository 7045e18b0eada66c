/** The app's native service for calls. Older builds may lack functions. */
export interface CallService {
  /** The action chosen on the phone's ringing screen, and its call. Reading doesn't remove it. */
  peekPendingCallAction?(): Promise<unknown>;
}
