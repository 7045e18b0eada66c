/** The app's own Android service for calls. A build may lack any part of it. */
export interface CallService {
  /** What the person chose on the phone's ringing screen, and for which call. It stays there. */
  peekPendingCallAction?(): Promise<unknown>;
}
