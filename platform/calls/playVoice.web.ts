import type { RemoteTrack } from 'livekit-client';

/** In a browser, a sound needs an element that plays it. */
export const playVoice = (track: RemoteTrack): void => {
  if (track.kind === 'audio') track.attach();
};
