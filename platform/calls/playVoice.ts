import type { RemoteTrack } from 'livekit-client';

/** Android plays received sound by itself. */
export const playVoice = (_track: RemoteTrack): void => {};
