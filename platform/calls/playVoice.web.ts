import type { RemoteTrack } from 'livekit-client';

/** Browsers need an element to play received sound. */
export const playVoice = (track: RemoteTrack): void => {
  if (track.kind === 'audio') track.attach();
};
