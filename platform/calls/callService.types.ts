/** The app's own Android service for calls. A build may lack any part of it. */
export interface CallService {
  /** The person whose calls may ring while the app is closed; "" when nobody is signed in. */
  setIncomingCallReceiver?(userId: string): Promise<unknown>;
  /** What that person calls their contacts, by id, for the calls that ring then. */
  setContactNames?(names: Record<string, string>): Promise<unknown>;
  /**
   * `{ callId, action, cameraEnabled }`: what the person chose on Android's ringing screen, or
   * "terminal" to hang up, where "" is any call. Doesn't remove it.
   */
  peekPendingCallAction?(): Promise<unknown>;
  /** Removes that choice, after it was handled. */
  acknowledgePendingCallAction?(callId: string, action: string): Promise<unknown>;
  /** False while Android's ringing screen is still opening: the call can't be answered yet. */
  prepareIncomingCallPresentation?(): Promise<unknown>;
  /** The app's ringing screen has replaced Android's. */
  confirmIncomingCallPresented?(callId: string): Promise<unknown>;
  /** Closes Android's ringing screen of this call, or of any call for "". */
  dismissIncomingCall?(callId: string): Promise<unknown>;
  /** Lets the app cover the lock screen during a call. */
  setActiveCallPresentation?(isActive: boolean, callId: string): Promise<unknown>;
  /** `{ locked }`: whether the lock screen is above the app. */
  getCallPresentationState?(): Promise<unknown>;
  /** Keeps the app running in the background, with this notification. */
  start?(title: string, text: string): Promise<unknown>;
  stop?(): Promise<unknown>;
  /**
   * "earpiece", "speaker" or "bluetooth", and "" after the call. Returns the route that is used. The
   * screen turns off at the ear.
   */
  setAudioRoute?(route: string): Promise<unknown>;
  /** `{ earpiece, speaker, bluetooth, bluetoothName }`: which of them are there. */
  getAudioRoutes?(): Promise<unknown>;
  /** `{ percent, charging }` */
  getBatteryStatus?(): Promise<unknown>;
  /** `{ bluetoothAvailable, powerSaveMode, thermalLabel }` */
  getCallDeviceHealth?(): Promise<unknown>;
  /** The last mobile call of these milliseconds, as `{ type }`. Removes it. */
  consumeRecentCellularCallEvent?(milliseconds: number): Promise<unknown>;
  /** A key's tone, beside the voices of the call. */
  playDtmfTone?(key: string): Promise<unknown>;
  playCallWaitingTone?(): Promise<unknown>;
  configureCallProtection?(blocksMobileCalls: boolean, silencesOthers: boolean): Promise<unknown>;
  setCallProtectionActive?(isActive: boolean): Promise<unknown>;
  /** Whether Android lets the app reject mobile calls, and the question for it. */
  hasCallScreeningRole?(): Promise<unknown>;
  requestCallScreeningRole?(): Promise<unknown>;
  /** Whether Android lets the app silence others, and the page where people allow it. */
  hasNotificationPolicyAccess?(): Promise<unknown>;
  openNotificationPolicyAccess?(): Promise<unknown>;
}
