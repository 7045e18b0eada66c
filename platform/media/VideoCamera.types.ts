export interface RecordedVideo {
  uri: string;
  mimeType: string;
  sizeBytes: number;
}

/** A camera that is ready to film. */
export interface VideoRecorder {
  /** Resolves when the recording has ended, with null if it failed. Seconds and bytes. */
  record(limits: { maxDuration: number; maxFileSize?: number }): Promise<RecordedVideo | null>;
  stop(): void;
}

export interface VideoCameraProps {
  /** The resolution. The bit rate is in bits per second. */
  quality: '1080p' | '720p' | '480p';
  bitRate: number;
  side?: 'front' | 'back';
  hasSound?: boolean;
  onReady: (recorder: VideoRecorder) => void;
  /** The camera can't be opened, or was taken away. */
  onFailure: (message: string) => void;
}

export interface CameraPermission {
  isGranted(): Promise<boolean>;
  /** Asks the person if the phone still allows that. */
  request(): Promise<boolean>;
}
