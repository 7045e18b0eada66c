/*
 * Shows the style references of a request as picture tiles, followed by a row for each video.
 * Every address first goes through `useShownPicture`, and the tiles, video frames and large
 * preview all use the result. Pressing an item puts it into local state, which opens the preview
 * until it is closed.
 */
import { useState } from 'react';
import { StyleSheet } from 'react-native';

import { VideoFrame } from '@/platform/media/VideoFrame';
import { Icon } from '@/ui/Icon';
import { MediaTiles } from '@/ui/records/MediaTiles';
import { SectionLabel } from '@/ui/SectionLabel';
import { Touchable } from '@/ui/Touchable';
import { radii } from '@/ui/theme';
import type { StyleReference } from '../../records/work/styleReferences';
import { MediaPreview } from '../../workspace/screens/MediaPreview';
import { useShownPicture } from '../../workspace/screens/useShownPicture';

interface StyleMediaProps {
  references: readonly StyleReference[];
  /** Says how many pictures and videos there are. */
  isCounted?: boolean;
}

/** The pictures and videos of the style that a client wants. A press shows one of them large. */
export function StyleMedia({ references: sent, isCounted = false }: StyleMediaProps) {
  const shownPicture = useShownPicture();
  const references = sent.map((each) => ({ ...each, uri: shownPicture(each.uri) }));
  const [shown, setShown] = useState<StyleReference | null>(null);
  // Pictures get a list of their own because the tiles report a position among pictures: with a
  // video sent first, tile 0 is still the first picture.
  const images = references.filter(({ type }) => type === 'image');
  // The limits 5 and 2 in the labels below are written out and match `maxStyles` in
  // `requestMedia`, so they have to change together.
  const videos = references.filter(({ type }) => type === 'video');
  return (
    <>
      {isCounted && images.length > 0 && (
        <SectionLabel>{`STYLE IMAGES · ${images.length}/5`}</SectionLabel>
      )}
      {images.length > 0 && (
        <MediaTiles
          media={images}
          name="Style image"
          mark="I"
          onOpen={(index) => setShown(images[index] ?? null)}
        />
      )}
      {isCounted && videos.length > 0 && (
        <SectionLabel>{`STYLE VIDEOS · ${videos.length}/2`}</SectionLabel>
      )}
      {videos.map((video, index) => (
        <Touchable
          key={video.uri}
          accessibilityLabel={`VIDEO ${index + 1}`}
          feedback="fade"
          onPress={() => setShown(video)}
          style={styles.video}
        >
          <VideoFrame address={video.uri} />
          <Icon name="play-circle" size={40} />
        </Touchable>
      ))}
      {shown && <MediaPreview media={shown} onClose={() => setShown(null)} />}
    </>
  );
}

/**
 * The hidden overflow cuts the video frame to the rounded corners.
 */
const styles = StyleSheet.create({
  video: {
    height: 150,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radii.medium,
    overflow: 'hidden',
  },
});
