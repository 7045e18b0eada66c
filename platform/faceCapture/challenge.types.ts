/**
 * Guides a person through the recording and checks it afterwards. Parts may be missing in a build.
 */
export interface FaceChallenge {
  /** False if the phone can't speak it. */
  speak?(text: string): Promise<boolean>;
  stopSpeaking?(): Promise<void>;
  /** A JPEG file with one clear face from the video, or null. */
  extractComparisonFrame(video: string): Promise<string | null>;
}
