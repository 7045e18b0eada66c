import type { RemoteTrack } from 'livekit-client';

/** Android plays what arrives in a room by itself. */
export const playVoice = (_track: RemoteTrack): void => {};
