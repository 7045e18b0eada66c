export interface PlayingSound {
  /** Ends it and frees its player; it may have ended already. */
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

/** The same again and again, until it is stopped. What pauses it, such as another call, doesn't end it. */
export type StartLoop = (asset: string, volume: number) => Promise<PlayingSound>;
