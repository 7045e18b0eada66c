import { VideoTrack } from '@livekit/react-native';
import type { ComponentProps } from 'react';

import type { VideoViewProps } from './VideoView.types';

type TrackReference = ComponentProps<typeof VideoTrack>['trackRef'];

/** Fills its parent with a video. */
export const VideoView = ({ track, isMirrored, fit, isOnTop }: VideoViewProps) => (
  <VideoTrack
    // The view uses only the track.
    trackRef={{ publication: { track } } as unknown as TrackReference}
    mirror={isMirrored}
    objectFit={fit}
    zOrder={isOnTop ? 1 : 0}
    style={{ width: '100%', height: '100%' }}
  />
);
