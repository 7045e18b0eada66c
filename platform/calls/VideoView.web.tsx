/*
 * Plays a LiveKit track in a video element, which an effect attaches once the element exists and
 * detaches when the track changes or the view goes.
 */
import type { Track } from 'livekit-client';
import { useEffect, useRef } from 'react';

import type { VideoViewProps } from './VideoView.types';

/** Fills its parent with a video. */
export function VideoView({ track, isMirrored, fit = 'cover' }: VideoViewProps) {
  const video = useRef<HTMLVideoElement>(null);
  useEffect(() => {
    const element = video.current;
    const shown = track as unknown as Track;
    if (!element) return undefined;
    shown.attach(element);
    // Names the element, so other views of the same track keep playing.
    return () => void shown.detach(element);
  }, [track]);
  const transform = isMirrored ? 'scaleX(-1)' : undefined;
  return (
    <video
      ref={video}
      muted
      playsInline
      style={{ width: '100%', height: '100%', objectFit: fit, transform }}
    />
  );
}
