export interface RecordedFile {
  uri: string;
  mimeType: string;
  sizeBytes: number;
}

/** A front camera that is ready to film. */
export interface FaceRecorder {
  /** Resolves once the recording has been stopped; null when nothing came of it. */
  record(limits: { maxDuration: number; maxFileSize: number }): Promise<RecordedFile | null>;
  stop(): void;
}

export interface FaceCameraProps {
  /** As lines of the picture; the bit rate is in bits per second. */
  quality: '1080p' | '720p' | '480p';
  bitRate: number;
  onReady: (recorder: FaceRecorder) => void;
  /** The camera can't be opened, or was taken away. */
  onFailure: (message: string) => void;
}

export interface CameraPermission {
  isGranted(): Promise<boolean>;
  /** Asks where it may. */
  request(): Promise<boolean>;
}
