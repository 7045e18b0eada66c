/*
 * Lays out one finished work as a page, from its cover and date down to its media, with places
 * that callers fill. How the media look is passed in as Media, which gets the list and a way to
 * open an item. A tapped index is stored here and mounts WorkMediaViewer with the same list, so
 * the index means the same in both.
 */
import { Image } from 'expo-image';
import { type ComponentType, type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { useBack } from '@/navigation/useBack';
import { Icon } from '@/ui/Icon';
import { ScreenHeader } from '@/ui/ScreenHeader';
import { Text } from '@/ui/Text';
import { radii, spacing, useColors } from '@/ui/theme';
import type { BrovikCatalogItem } from '../../records/showcase/catalogue';
import { formatDayMonthYear } from '../../records/work/orderDates';
import { WorkspacePage } from '../../workspace/screens/WorkspacePage';
import { coverOf, garmentOfWork, mediaOf } from '../works';
import type { MediaSectionsProps } from './MediaSections';
import { WorkMediaViewer } from './WorkMedia';

/**
 * Media is a component and not an element, because the page itself must supply its media and
 * onOpen.
 */
interface WorkPageProps {
  work: BrovikCatalogItem;
  /** How its pictures and videos are shown. */
  Media: ComponentType<MediaSectionsProps>;
  onBack: () => void;
  /** At the end of the header. */
  menu?: ReactNode;
  /** Between the description and the media. */
  middle?: ReactNode;
  /** Below the media. */
  children?: ReactNode;
}

/** A finished work, for its tailor and for clients. */
export function WorkPage({ work, Media, onBack, menu, middle, children }: WorkPageProps) {
  const colors = useColors();
  // Null means that the viewer is closed. Index 0 is the first item, so the test below compares
  // with null and does not rely on truthiness.
  const [opened, setOpened] = useState<number | null>(null);
  // The same handler serves useBack and the header, so both ways back end alike.
  useBack(onBack);
  const cover = coverOf(work);
  const media = mediaOf(work);
  // The viewer stands outside the WorkspacePage and exists only while an item is open. Each
  // opening therefore mounts it afresh and starts at the tapped item.
  return (
    <View style={styles.page}>
      <ScreenHeader title={work.jobTitle} note={garmentOfWork(work)} onBack={onBack}>
        {menu}
      </ScreenHeader>
      <WorkspacePage>
        <View style={[styles.cover, { backgroundColor: colors.raised }]}>
          {cover ? (
            <Image
              source={cover}
              contentFit="cover"
              contentPosition="top"
              style={StyleSheet.absoluteFill}
            />
          ) : (
            <Icon name="shirt-outline" size={48} color="mutedText" />
          )}
        </View>
        <Text variant="note" color="mutedText">
          {formatDayMonthYear(work.completionDate) || 'Completion date not recorded'}
        </Text>
        {work.description !== '' && <Text color="softText">{work.description}</Text>}
        {middle}
        <Media media={media} onOpen={setOpened} />
        {children}
      </WorkspacePage>
      {opened !== null && (
        <WorkMediaViewer media={media} first={opened} onClose={() => setOpened(null)} />
      )}
    </View>
  );
}

/**
 * The picture fills the cover absolutely, so the fixed height gives it its size and the hidden
 * overflow its round corners.
 */
const styles = StyleSheet.create({
  page: { flex: 1 },
  cover: {
    height: 300,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radii.large,
    overflow: 'hidden',
    marginTop: -spacing.small,
  },
});
