/*
 * Draws the media of a work in three forms: a video within a page, a row of small pictures, and a
 * viewer on the whole screen. The viewer keeps its own position, and its arrows, swipes and small
 * pictures all move that one index. It reuses MediaStrip, where a tap then changes the position
 * instead of opening a viewer. Stored urls pass through addressOf before a picture or video loads
 * them.
 */
import { Image } from 'expo-image';
import { useState } from 'react';
import { ScrollView, StyleSheet, View, type ViewStyle } from 'react-native';

import { sharedFileAddress } from '@/server/storageDownloads';
import { usePhoneInsets } from '@/ui/ClearAbove';
import { Icon } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { Overlay } from '@/ui/Overlay';
import { SmallPicture } from '@/ui/SmallPicture';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { darkColors, radii, spacing, ThemeColors, useColors } from '@/ui/theme';
import { Zoomable } from '@/ui/Zoomable';
import type { CatalogMedia } from '../../records/showcase/media';
import { Video } from '../../workspace/screens/MediaPreview';

/**
 * Where no address can be made, the result is still a string, so the picture and video components
 * need no case for null.
 */
const addressOf = ({ url }: CatalogMedia) => sharedFileAddress(url) ?? '';
/**
 * An empty label falls back like a missing one, so each item has words to show and to be read
 * aloud.
 */
export const labelOf = ({ label, type }: CatalogMedia) =>
  label || (type === 'video' ? 'Video' : 'View');

interface PageVideoProps {
  media: CatalogMedia;
  /** Of a page with several, only the shown one loads. */
  isShown?: boolean;
  style?: ViewStyle;
}

/** A video within a page. */
export const PageVideo = ({ media, isShown = true, style }: PageVideoProps) => (
  <View style={[styles.film, style]}>
    <ThemeColors value={darkColors}>
      {isShown && <Video isQuiet address={addressOf(media)} />}
    </ThemeColors>
  </View>
);

/**
 * Without current no item gets a border, as no index equals undefined. Only the viewer passes it.
 */
interface MediaStripProps {
  media: readonly CatalogMedia[];
  /** The one that is open in the viewer. */
  current?: number;
  onOpen: (index: number) => void;
}

/** A row of small pictures, with a sign for videos. */
export function MediaStrip({ media, current, onOpen }: MediaStripProps) {
  // Videos get an icon here and are not loaded, which keeps a long row light. The spoken label
  // gives the place too, such as "Video, 2 of 5".
  const colors = useColors();
  return (
    <ScrollView horizontal contentContainerStyle={styles.strip} style={styles.still}>
      {media.map((each, index) => (
        <Touchable
          key={each.mediaId || index}
          accessibilityLabel={`${labelOf(each)}, ${index + 1} of ${media.length}`}
          feedback="fade"
          onPress={() => onOpen(index)}
          style={styles.item}
        >
          <View
            style={[
              styles.picture,
              { backgroundColor: colors.raised },
              index === current && { borderWidth: 2, borderColor: colors.accent },
            ]}
          >
            {each.type === 'video' ? (
              <Icon name="play-circle" size={32} color="softText" />
            ) : (
              <SmallPicture
                address={addressOf(each)}
                contentPosition="top"
                style={StyleSheet.absoluteFill}
              />
            )}
          </View>
          <Text variant="caption" color="softText" numberOfLines={1} style={styles.label}>
            {labelOf(each)}
          </Text>
        </Touchable>
      ))}
    </ScrollView>
  );
}

/**
 * The caller mounts the viewer to open it and unmounts it in onClose; it has no closed state of
 * its own.
 */
interface WorkMediaViewerProps {
  media: readonly CatalogMedia[];
  first: number;
  onClose: () => void;
}

/** Shows all pictures and videos of a work on the whole screen, one after the other. */
export function WorkMediaViewer({ media, first, onClose }: WorkMediaViewerProps) {
  const { top, bottom } = usePhoneInsets();
  // first is only the starting point. A later change of the prop does not move an open viewer.
  const [at, setAt] = useState(first);
  // An index outside the list, as with no media at all, draws nothing.
  const shown = media[at];
  if (!shown) return null;
  // The arrows vanish at the ends and need no limit, but a swipe can still ask for more, so its
  // target is clamped: with four items, a step of 1 from index 3 gives 4 and is brought back to 3.
  // The url as key mounts a new player or zoom area for each item, so zoom and playback do not
  // carry over to the next. Swiping works on pictures; a video is left by the arrows or the row
  // below.
  return (
    <Overlay
      statusBarTranslucent
      animationType="fade"
      aria-label="Work media"
      onRequestClose={onClose}
    >
      <ThemeColors value={darkColors}>
        <View style={[styles.viewer, { paddingTop: top, paddingBottom: bottom + spacing.medium }]}>
          <View style={styles.bar}>
            <View style={styles.side}>
              <IconButton icon="close" label="Close" color="text" onPress={onClose} />
            </View>
            <Text variant="label">{`${at + 1} / ${media.length}`}</Text>
            <View style={[styles.side, styles.arrows]}>
              {at > 0 && (
                <IconButton icon="chevron-back" label="Previous" onPress={() => setAt(at - 1)} />
              )}
              {at < media.length - 1 && (
                <IconButton icon="chevron-forward" label="Next" onPress={() => setAt(at + 1)} />
              )}
            </View>
          </View>
          {shown.type === 'video' ? (
            <Video key={shown.url} address={addressOf(shown)} />
          ) : (
            <Zoomable
              key={shown.url}
              onSwipe={(step) => setAt(Math.min(Math.max(at + step, 0), media.length - 1))}
            >
              <Image
                source={addressOf(shown)}
                contentFit="contain"
                style={StyleSheet.absoluteFill}
              />
            </Zoomable>
          )}
          <Text variant="label" style={styles.label}>
            {labelOf(shown)}
          </Text>
          {media.length > 1 && <MediaStrip media={media} current={at} onOpen={setAt} />}
        </View>
      </ThemeColors>
    </Overlay>
  );
}

/**
 * Fixed and not taken from the theme, to go with the darkColors set around the same views.
 */
const night = '#03070E';

/**
 * The row must not grow, or it would take height from the picture in the viewer. Both sides of the
 * bar are equally wide, so the counter stays in the middle when an arrow vanishes.
 */
const styles = StyleSheet.create({
  still: { flexGrow: 0 },
  strip: { gap: 10 },
  item: { width: 96, gap: spacing.tiny },
  picture: {
    height: 112,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radii.medium,
    overflow: 'hidden',
  },
  label: { textAlign: 'center' },
  // Pictures and videos are looked at in the dark, whatever the phone is set to.
  film: { height: 210, padding: 8, borderRadius: radii.medium, backgroundColor: night },
  viewer: {
    flex: 1,
    gap: spacing.medium,
    paddingHorizontal: spacing.gutter,
    backgroundColor: night,
  },
  bar: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  side: { flexDirection: 'row', width: 88 },
  arrows: { justifyContent: 'flex-end' },
});
