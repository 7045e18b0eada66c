import { Image } from 'expo-image';
import { createVideoPlayer, type VideoThumbnail } from 'expo-video';
import { useEffect, useEffectEvent, useState } from 'react';
import { StyleSheet } from 'react-native';

import type { VideoFrameProps } from './player.types';

/** The newest frames stay in memory, as rows of a list come and go. */
const frames = new Map<string, Promise<VideoThumbnail | null>>();
const maxFrames = 30;
/** In pixels: enough for a message. */
const maxSide = 720;

function frameOf(address: string): Promise<VideoThumbnail | null> {
  const frame = frames.get(address) ?? readFrame(address);
  frames.delete(address);
  frames.set(address, frame);
  const [oldest] = frames.keys();
  if (frames.size > maxFrames && oldest) frames.delete(oldest);
  return frame;
}

async function readFrame(address: string): Promise<VideoThumbnail | null> {
  const player = createVideoPlayer(address);
  try {
    const [first] = await player.generateThumbnailsAsync(0, {
      maxWidth: maxSide,
      maxHeight: maxSide,
    });
    return first ?? null;
  } catch {
    // Without a connection the place stays empty, and the next row tries again.
    frames.delete(address);
    return null;
  } finally {
    player.release();
  }
}

/** The first frame of a video. Fills its parent. */
export function VideoFrame({ address, onSize }: VideoFrameProps) {
  const [frame, setFrame] = useState<VideoThumbnail | null>(null);
  const tellSize = useEffectEvent((size: VideoThumbnail) => onSize?.(size));
  useEffect(() => {
    let isCurrent = true;
    void frameOf(address).then((found) => {
      if (!isCurrent || !found) return;
      setFrame(found);
      tellSize(found);
    });
    return () => {
      isCurrent = false;
    };
  }, [address]);
  return <Image source={frame} contentFit="cover" style={StyleSheet.absoluteFill} />;
}
