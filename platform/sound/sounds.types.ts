export interface PlayingSound {
  /** Stops the sound and releases its player. Does nothing if it has ended. */
  stop(): void;
}

/**
 * Plays a sound of the app, "assets/…/name.wav", at a volume from 0 to 1 and beside whatever else
 * the device plays. Its player is freed when it has ended.
 */
export type StartSound = (
  asset: string,
  volume: number,
  onEnd: () => void,
) => Promise<PlayingSound>;

/** Repeats a sound until it is stopped. */
export type StartLoop = (asset: string, volume: number) => Promise<PlayingSound>;
