/*
 * Shows a web player by placing the video element that the player owns inside a div.
 */
import { useEffect, useRef } from 'react';

import type { PlayerViewProps } from './player.types';
import type { WebPlayer } from './player.web';

/** The picture of a player, without controls. Fills its parent. */
export function PlayerView({ player, fit }: PlayerViewProps) {
  const frame = useRef<HTMLDivElement>(null);
  useEffect(() => {
    const { element } = player as WebPlayer;
    Object.assign(element.style, { width: '100%', height: '100%', objectFit: fit });
    frame.current?.append(element);
    // Only takes the element out of the page: the player itself isn't closed here.
    return () => element.remove();
  }, [player, fit]);
  return <div ref={frame} style={{ width: '100%', height: '100%' }} />;
}
