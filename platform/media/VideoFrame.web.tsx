import { files } from '../storage/files.web';
import type { VideoFrameProps } from './player.types';

/** The first frame of a video. Fills its parent. */
export const VideoFrame = ({ address, onSize }: VideoFrameProps) => (
  <video
    muted
    playsInline
    preload="metadata"
    // Some browsers draw nothing before a moment is named.
    src={`${files.sourceOf(address)}#t=0.001`}
    onLoadedData={({ currentTarget: { videoWidth: width, videoHeight: height } }) =>
      onSize?.({ width, height })
    }
    style={{ width: '100%', height: '100%', objectFit: 'cover', pointerEvents: 'none' }}
  />
);
