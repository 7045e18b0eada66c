import type { VideoTrack } from './mediaRoom.types';

export interface VideoViewProps {
  track: VideoTrack;
  /** For people's own camera, as in a mirror. */
  isMirrored?: boolean;
  /** "contain" for shared screens. */
  fit?: 'cover' | 'contain';
  /** For a small video on top of another. */
  isOnTop?: boolean;
}
