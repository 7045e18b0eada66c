import { useEffect, useState } from 'react';

import { enterFullScreen } from '@/platform/calls/fullScreen';

/** Whether a video fills the whole screen, and what changes that. It ends with the video. */
export function useFullScreen(hasVideo: boolean): [boolean, (isFull: boolean) => void] {
  const [isWanted, setWanted] = useState(false);
  const isFull = isWanted && hasVideo;
  // Another video in the same call starts without it.
  if (isWanted && !hasVideo) setWanted(false);
  useEffect(() => (isFull ? enterFullScreen(() => setWanted(false)) : undefined), [isFull]);
  return [isFull, setWanted];
}
