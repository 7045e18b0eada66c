/** What guides a person through the recording and looks at it afterwards. A build may lack any part. */
export interface FaceChallenge {
  /** Resolves to whether the phone can say it. */
  speak?(text: string): Promise<boolean>;
  stopSpeaking?(): Promise<void>;
  /** A picture of one clear face from the video, as a JPEG file; null when there is none. */
  extractComparisonFrame(video: string): Promise<string | null>;
}
