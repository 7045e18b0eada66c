/*
 * Draws the media of one work in two ways: for its tailor with separate counts of photos and
 * videos, and for clients with a single count. Both take the same props, so a page can be given
 * either one. The index passed to onOpen refers to the full media list, because the viewer steps
 * through pictures and videos together.
 */
import { StyleSheet, View } from 'react-native';

import { Button } from '@/ui/Button';
import { SectionLabel } from '@/ui/SectionLabel';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import type { CatalogMedia } from '../../records/showcase/media';
import { labelOf, MediaStrip, PageVideo } from './WorkMedia';

export interface MediaSectionsProps {
  media: readonly CatalogMedia[];
  /** Shows them on the whole screen, beginning with this one. */
  onOpen: (index: number) => void;
}

const note = (text: string) => (
  <Text variant="note" color="mutedText">
    {text}
  </Text>
);

/**
 * Tapped positions are translated from the photos to the full list. With a video, then photos A
 * and B, a tap on B is 1 in the strip and 2 in media. The lookup is by identity and works because
 * filter keeps the same objects.
 */
function Photos({ media, onOpen }: MediaSectionsProps) {
  const photos = media.filter(({ type }) => type === 'image');
  if (!photos.length) return null;
  return <MediaStrip media={photos} onOpen={(index) => onOpen(media.indexOf(photos[index]!))} />;
}

/**
 * Videos play within the page, so they need no onOpen.
 */
const Videos = ({ media }: Pick<MediaSectionsProps, 'media'>) =>
  media
    .filter(({ type }) => type === 'video')
    .map((video) => (
      <View key={video.mediaId} style={styles.video}>
        <PageVideo media={video} />
        <Text variant="caption" color="softText">
          {labelOf(video)}
        </Text>
      </View>
    ));

/** For the tailor. */
export function OwnMedia({ media, onOpen }: MediaSectionsProps) {
  // Photos are counted as the rest: five media with two videos give "Photos (3)".
  const videos = media.filter(({ type }) => type === 'video').length;
  return (
    <>
      <View style={styles.head}>
        <SectionLabel>{`Photos (${media.length - videos})`}</SectionLabel>
        {media.length ? (
          <Button
            compact
            kind="link"
            label="See All Media"
            onPress={() => onOpen(0)}
            style={styles.link}
          />
        ) : (
          note('Completed work views')
        )}
      </View>
      {media.length > videos ? (
        <Photos media={media} onOpen={onOpen} />
      ) : (
        note('No photos attached.')
      )}
      <SectionLabel>{`Videos (${videos})`}</SectionLabel>
      <Videos media={media} />
    </>
  );
}

/** For clients. */
export const VisibleMedia = ({ media, onOpen }: MediaSectionsProps) => (
  <>
    <SectionLabel>{`Work Media (${media.length})`}</SectionLabel>
    <Photos media={media} onOpen={onOpen} />
    <Videos media={media} />
    {!media.length && note('No client-visible media is attached to this work.')}
  </>
);

/**
 * The negative margins of the link cancel space around the button, so it does not make the heading
 * row taller.
 */
const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  // Its words reach the page's edge, and the pictures stay near.
  link: { marginRight: -spacing.medium, marginVertical: -spacing.snug },
  video: { gap: 6 },
});
