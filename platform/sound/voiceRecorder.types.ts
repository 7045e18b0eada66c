export interface RecordedSound {
  uri: string;
  mimeType: string;
}

export interface SoundRecording {
  /** How loud it is now: 0 at the loudest, -160 in silence. */
  decibels(): number;
  /** Ends the recording and frees the microphone. Null without a file. */
  stop(): Promise<RecordedSound | null>;
}

export interface VoiceRecorder {
  /** Asks the person if necessary. True if the app may listen. */
  requestPermission(): Promise<boolean>;
  /** Begins to record. Where that fails, nothing stays open. */
  start(): Promise<SoundRecording>;
}
