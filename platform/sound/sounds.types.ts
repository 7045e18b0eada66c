export interface PlayingSound {
  /** Safe to call after the sound has ended. */
  stop(): void;
}

/** Plays "assets/…/name.wav" at a volume from 0 to 1, without pausing other apps. */
export type StartSound = (
  asset: string,
  volume: number,
  onEnd: () => void,
) => Promise<PlayingSound>;
