import type { VideoTrack } from './mediaRoom.types';

export interface VideoViewProps {
  track: VideoTrack;
  /** People expect to see themselves as in a mirror. */
  isMirrored?: boolean;
  /** Shared screens are shown whole, faces fill what there is. */
  fit?: 'cover' | 'contain';
  /** Lies above another picture. */
  isOnTop?: boolean;
}
