type Stop = () => void;

/** The newest token, or the number that an invalidation has used up. */
let playbackGeneration = 0;
/** 0 while nothing plays. */
let activePlaybackToken = 0;
let activePlaybackStop: Stop | null = null;

function stopActive(): void {
  const stop = activePlaybackStop;
  activePlaybackStop = null;
  activePlaybackToken = 0;
  try {
    stop?.();
  } catch (error) {
    // It must not keep the next one from playing.
    console.warn('[ChatMedia] player could not be stopped', error);
  }
}

/**
 * Stops what plays anywhere in the app, and returns the token of the next playback. After each wait,
 * ask with it whether another one has begun meanwhile.
 */
export function beginMediaPlayback(): number {
  stopActive();
  playbackGeneration += 1;
  activePlaybackToken = playbackGeneration;
  return playbackGeneration;
}

export const isCurrentMediaPlayback = (token: number): boolean =>
  token === playbackGeneration && token === activePlaybackToken;

/** Says how to stop the playback. False if it is no longer the current one. */
export function bindMediaPlayback(token: number, stop: Stop): boolean {
  if (!isCurrentMediaPlayback(token)) return false;
  activePlaybackStop = stop;
  return true;
}

/** For a playback that has ended, or that its owner has paused. */
export function releaseMediaPlayback(token: number): void {
  if (token !== activePlaybackToken) return;
  activePlaybackStop = null;
  activePlaybackToken = 0;
}

/** Stops what plays, and whatever is about to. */
export function invalidateMediaPlayback(): void {
  stopActive();
  playbackGeneration += 1;
}
