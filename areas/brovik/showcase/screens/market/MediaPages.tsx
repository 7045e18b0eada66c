/*
 * Lays a work's media out as pages of equal width in a horizontal scroll view, with dots for the
 * position and a full-screen viewer on top. The scroll offset sets which page is current, and that
 * drives both the dots and the isShown of a video. Pressing a picture stores its index, which
 * opens the viewer there until it is closed. Without media a plain box with an icon takes the same
 * space.
 */
import { Image } from 'expo-image';
import { useState } from 'react';
import { ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';

import { sharedFileAddress } from '@/server/storageDownloads';
import { Icon } from '@/ui/Icon';
import { Touchable } from '@/ui/Touchable';
import { column, useColors } from '@/ui/theme';
import type { CatalogMedia } from '../../../records/showcase/media';
import { PageVideo, WorkMediaViewer } from '../WorkMedia';

/** Pictures and videos side by side, to swipe through. A press shows a picture on the whole screen. */
export function MediaPages({ media }: { media: readonly CatalogMedia[] }) {
  const colors = useColors();
  // Each page, the scroll view and the division in onScroll must use this same width, or paging
  // and the current index drift apart. At a width of 390 an offset of 200 gives 0.51, rounded to
  // page 1, so the dot moves on once a page is half way in.
  const width = Math.min(useWindowDimensions().width, column.maxWidth);
  const [at, setAt] = useState(0);
  // Null means that the viewer is closed. Index 0 is a valid picture, so the check below compares
  // with null instead of testing for a truthy value.
  const [opened, setOpened] = useState<number | null>(null);
  // A width of 390 gives a height of 257, for the empty box as well as for the pages.
  const size = { width, height: Math.round(width * 0.66) };
  if (!media.length) {
    return (
      <View style={[size, styles.empty, { backgroundColor: colors.raised }]}>
        <Icon name="shirt-outline" size={48} color="mutedText" />
      </View>
    );
  }
  return (
    <View style={size}>
      <ScrollView
        horizontal
        pagingEnabled
        showsHorizontalScrollIndicator={false}
        scrollEventThrottle={50}
        onScroll={({ nativeEvent }) => setAt(Math.round(nativeEvent.contentOffset.x / width))}
      >
        {media.map((each, index) => {
          // Of all videos, just the one on the current page gets isShown as true; it changes while
          // the user swipes.
          if (each.type === 'video') {
            return (
              <PageVideo
                key={each.mediaId}
                media={each}
                isShown={index === at}
                style={{ ...size, ...styles.film }}
              />
            );
          }
          // The index counts all media, videos included, and the viewer gets the same whole list,
          // so the two agree. With a video in second place, the picture after it is labelled
          // "Photo 3 of" the total.
          return (
            <Touchable
              key={each.mediaId}
              accessibilityRole="imagebutton"
              accessibilityLabel={`Photo ${index + 1} of ${media.length}`}
              feedback="fade"
              onPress={() => setOpened(index)}
              style={[size, { backgroundColor: colors.raised }]}
            >
              <Image
                source={sharedFileAddress(each.url)}
                contentFit="cover"
                contentPosition="top"
                style={StyleSheet.absoluteFill}
              />
            </Touchable>
          );
        })}
      </ScrollView>
      {media.length > 1 && (
        <View aria-hidden style={styles.dots}>
          {media.map(({ mediaId }, index) => (
            <View key={mediaId} style={[styles.dot, index === at && styles.open]} />
          ))}
        </View>
      )}
      {opened !== null && (
        <WorkMediaViewer media={media} first={opened} onClose={() => setOpened(null)} />
      )}
    </View>
  );
}

/**
 * The dots lie over the media and take no height of their own. Without pointer events they let
 * swipes and presses through to the page beneath.
 */
const styles = StyleSheet.create({
  empty: { alignItems: 'center', justifyContent: 'center' },
  film: { paddingBottom: 24, borderRadius: 0 },
  dots: {
    position: 'absolute',
    bottom: 10,
    alignSelf: 'center',
    flexDirection: 'row',
    gap: 6,
    pointerEvents: 'none',
  },
  // White over any picture.
  dot: { width: 6, height: 6, borderRadius: 3, backgroundColor: 'rgba(255,255,255,0.45)' },
  open: { width: 18, backgroundColor: '#FFFFFF' },
});
