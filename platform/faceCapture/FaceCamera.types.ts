export interface RecordedFile {
  uri: string;
  mimeType: string;
  sizeBytes: number;
}

/** A front camera that is ready to film. */
export interface FaceRecorder {
  /** Resolves when the recording has ended, with null if it failed. */
  record(limits: { maxDuration: number; maxFileSize: number }): Promise<RecordedFile | null>;
  stop(): void;
}

export interface FaceCameraProps {
  /** The resolution. The bit rate is in bits per second. */
  quality: '1080p' | '720p' | '480p';
  bitRate: number;
  onReady: (recorder: FaceRecorder) => void;
  /** The camera can't be opened, or was taken away. */
  onFailure: (message: string) => void;
}

export interface CameraPermission {
  isGranted(): Promise<boolean>;
  /** Asks the person if the phone still allows that. */
  request(): Promise<boolean>;
}
