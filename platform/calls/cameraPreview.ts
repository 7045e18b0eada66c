/*
 * Opens the front camera without a room. The caller owns the track: the camera stays in use until
 * close stops it.
 */
import { loadMediaClient } from './mediaRoom';
import type { VideoTrack } from './mediaRoom.types';

/** Close it before a room opens the camera. */
export async function openCameraPreview(): Promise<{ track: VideoTrack; close: () => void }> {
  const { createLocalVideoTrack } = await loadMediaClient();
  const track = await createLocalVideoTrack({ facingMode: 'user' });
  return { track: track as unknown as VideoTrack, close: () => track.stop() };
}
