import { VideoView } from 'expo-video';

import type { NativePlayer } from './player';
import type { PlayerViewProps } from './player.types';

/** The picture of a player, without controls. Fills its parent. */
export const PlayerView = ({ player, fit }: PlayerViewProps) => (
  <VideoView
    player={(player as NativePlayer).native}
    contentFit={fit}
    nativeControls={false}
    // Unlike the default one, this surface can be round and lie below others.
    surfaceType="textureView"
    style={{ width: '100%', height: '100%' }}
  />
);
