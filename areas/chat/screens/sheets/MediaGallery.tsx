/*
 * Shows the media shared in a chat as a grid with three columns. The list is loaded through
 * findSharedMedia, and its status takes the place of the grid for as long as there are no rows.
 * Each square finds its own picture address, and pressing it opens a file directly or hands other
 * media to the screen's preview.
 */
import { Image } from 'expo-image';
import { FlatList, StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { type MediaType, mediaWords } from '@/areas/messages/mediaKinds';
import type { ChatMessage } from '@/areas/messages/records';
import { useList } from '@/store/useList';
import { Icon, type IconName } from '@/ui/Icon';
import { ListStatus } from '@/ui/ListStatus';
import { Sheet } from '@/ui/Sheet';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { radii, spacing, useColors } from '@/ui/theme';
import { findSharedMedia } from '../..';
import { getAttachmentDescriptor, mediaTypeOf } from '../../media/attachment';
import { openAttachment } from '../../media/openAttachment';
import { useChatScreen } from '../chatContext';
import { PhotoWait } from '../PhotoWait';
import { useMedia } from '../useMediaAddress';
import { afterSheet } from './afterSheet';

interface MediaGalleryProps {
  isOpen: boolean;
  onClose: () => void;
}

/**
 * The sheet's own scrolling is off because the list inside scrolls; a FlatList within a scroll
 * view would lose its windowing.
 */
export const ChatMediaGallery = ({ isOpen, onClose }: MediaGalleryProps) => (
  <Sheet visible={isOpen} title="Media Gallery" scrolls={false} padded={false} onClose={onClose}>
    <SharedMedia onClose={onClose} />
  </Sheet>
);

/**
 * Must name an icon for each media type, which the Record type enforces when a type is added.
 */
const iconOf: Record<MediaType, IconName> = {
  image: 'images-outline',
  video: 'videocam-outline',
  audio: 'mic-outline',
  file: 'document-text-outline',
};

function SharedMedia({ onClose }: { onClose: () => void }) {
  const { chat, previewMedia } = useChatScreen();
  const list = useList({
    failure: 'The shared media could not be read.',
    load: () => findSharedMedia(chat),
  });
  const messages = useStore(list.store, ({ rows }) => rows);
  // Covers loading, failure and a chat without media alike; ListStatus gets the list itself to
  // tell them apart.
  if (!messages.length) {
    return (
      <View style={styles.status}>
        <ListStatus list={list} empty={{ icon: 'images-outline', title: 'No shared media yet' }} />
      </View>
    );
  }
  return (
    <FlatList
      data={messages}
      numColumns={3}
      keyExtractor={({ id }) => id}
      renderItem={({ item }) => (
        <SharedItem
          message={item}
          onPress={() => {
            // A file opens with the gallery left in place, while pictures, videos and recordings
            // close it first and are then previewed.
            if (mediaTypeOf(item) === 'file') return void openAttachment(item);
            onClose();
            // The whole list goes along with the pressed item, in the order of the grid.
            afterSheet(() => previewMedia(item, messages));
          }}
        />
      )}
      contentContainerStyle={styles.list}
      columnWrapperStyle={styles.line}
    />
  );
}

/**
 * Only images show their content; other types get an icon and a caption. While an image has no
 * address, PhotoWait stands in its place, and the presence of load is what marks it as broken. The
 * recycling key keeps a reused image view from showing the picture of another message.
 */
function SharedItem({ message, onPress }: { message: ChatMessage; onPress: () => void }) {
  const colors = useColors();
  const { type, name } = getAttachmentDescriptor(message);
  const { address, isLoading, isGone, load } = useMedia(message);
  return (
    <Touchable
      accessibilityLabel={name}
      onPress={onPress}
      style={[styles.item, { backgroundColor: colors.raised }]}
    >
      {type === 'image' ? (
        <>
          {!address && <PhotoWait isLoading={isLoading} isBroken={Boolean(load)} isGone={isGone} />}
          <Image
            source={address}
            recyclingKey={message.id}
            contentFit="cover"
            style={StyleSheet.absoluteFill}
          />
        </>
      ) : (
        <>
          <Icon name={iconOf[type]} size={24} color="softText" />
          <Text variant="caption" color="mutedText" numberOfLines={2} style={styles.name}>
            {/* Recordings have only generated names. */}
            {type === 'file' ? name : mediaWords[type].name}
          </Text>
        </>
      )}
    </Touchable>
  );
}

/**
 * Three squares of 32% make 96% of the line and leave the rest for the two gaps between them.
 */
const styles = StyleSheet.create({
  status: { minHeight: 220 },
  list: { minHeight: 220, gap: spacing.tiny, padding: spacing.gutter },
  line: { gap: spacing.tiny },
  item: {
    // A last line with fewer items keeps their size.
    flexBasis: '32%',
    aspectRatio: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: spacing.tiny,
    padding: spacing.small,
    borderRadius: radii.small,
    overflow: 'hidden',
  },
  name: { textAlign: 'center' },
});
