import type { VideoTrack } from './mediaRoom.types';

/** The connected video call for the window. */
export interface WindowCall {
  /** Null while everybody's camera is off. */
  video: VideoTrack | null;
  isCameraOn: boolean;
}

/** The system's small window, which floats above other apps. */
export interface PictureInPicture {
  /** On phones the whole app shrinks into the window. In browsers, it holds only the video. */
  holdsApp: boolean;
  /** On phones, the window can then also open when the person leaves the app. */
  setCall: (call: WindowCall | null) => void;
  /** Returns false if the system refuses. May also fail. */
  open: () => Promise<boolean>;
  /** Whether the app is in the window now. Undefined if the phone doesn't say. */
  isAppInside: () => Promise<boolean | undefined>;
  /** Runs when the app moves into the window or out. Returns the function that ends this. */
  onChange: (handler: (isAppInside: boolean) => void) => () => void;
}
