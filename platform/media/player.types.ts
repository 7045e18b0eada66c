export interface PlayerStatus {
  isPlaying: boolean;
  /** It waits for more of the file. */
  isBuffering: boolean;
  /** In milliseconds. */
  position: number;
  /** In milliseconds; 0 while unknown. */
  duration: number;
  /** It has just come to its end. */
  hasEnded: boolean;
  /** What has gone wrong since it was opened. */
  error?: string;
}

/** A sound or a video that can be played. */
export interface MediaPlayer {
  play(): Promise<void>;
  pause(): void;
  /** In milliseconds. */
  seek(position: number): void;
  /** Voices keep their pitch. */
  setRate(rate: number): void;
  setMuted(isMuted: boolean): void;
  setRepeating(isRepeating: boolean): void;
  /** Frees the device's player. It reports nothing more. */
  close(): void;
}

/**
 * Opens a file or an address, and resolves when it can be played. Rejects where it can't. Reports
 * its status about four times a second while it plays.
 */
export type OpenPlayer = (
  address: string,
  onStatus: (status: PlayerStatus) => void,
) => Promise<MediaPlayer>;

export interface PlayerViewProps {
  player: MediaPlayer;
  /** The whole picture, or one that fills the view. */
  fit: 'contain' | 'cover';
}

export interface VideoFrameProps {
  address: string;
  /** The video's own size, when its first frame is there. */
  onSize?: (size: { width: number; height: number }) => void;
}
