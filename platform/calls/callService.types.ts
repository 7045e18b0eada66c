/** The app's own Android service for calls. A build may lack any part of it. */
export interface CallService {
  /** What the person chose on the phone's ringing screen, and for which call. It stays there. */
  peekPendingCallAction?(): Promise<unknown>;
  /** That choice has been carried out, or can't be. */
  acknowledgePendingCallAction?(callId: string, action: string): Promise<unknown>;
  /** False while the phone's ringing screen still opens: a call can't be answered then. */
  prepareIncomingCallPresentation?(): Promise<unknown>;
  /** The app's own ringing screen has taken over from the phone's. */
  confirmIncomingCallPresented?(callId: string): Promise<unknown>;
  /** Takes the phone's ringing screen away, for "" that of any call. */
  dismissIncomingCall?(callId: string): Promise<unknown>;
  /** Whether the app may show itself above the lock screen, for the sake of a call. */
  setActiveCallPresentation?(isActive: boolean, callId: string): Promise<unknown>;
  /** Keeps the app alive in the background, with a notice that says why. */
  start?(title: string, text: string): Promise<unknown>;
  stop?(): Promise<unknown>;
  /** "earpiece", "speaker" or "bluetooth". Returns the one that the phone really took. */
  setAudioRoute?(route: string): Promise<unknown>;
  playCallWaitingTone?(): Promise<unknown>;
  configureCallProtection?(blocksMobileCalls: boolean, silencesOthers: boolean): Promise<unknown>;
  setCallProtectionActive?(isActive: boolean): Promise<unknown>;
}
