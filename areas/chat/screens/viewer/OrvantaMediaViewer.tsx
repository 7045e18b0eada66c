/*
 * Shows one photo, video or sound on a dark overlay, with a header, the media itself, its caption
 * and buttons to step through the other items. What is shown lives in the store of a viewer
 * object, which is opened with the first message and the items. The parts below subscribe to that
 * store and send presses back to the viewer's methods, so they keep no state of their own.
 */
import { StyleSheet, View } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useStore } from 'zustand';

import { mediaWords } from '@/areas/messages/mediaKinds';
import type { ChatMessage } from '@/areas/messages/records';
import { richMessagePlainFallback } from '@/areas/richText';
import { PlayerView } from '@/platform/media/PlayerView';
import { useTaskOf } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { Icon } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { Overlay } from '@/ui/Overlay';
import { Spinner } from '@/ui/Spinner';
import { Text } from '@/ui/Text';
import { darkColors, sizes, spacing, ThemeColors, useColors } from '@/ui/theme';
import { useOpened } from '@/ui/useOpened';
import { mediaTypeOf, mediaWordsOf } from '../../media/attachment';
import { isPreparing, openViewer, progressOf, type Viewer } from '../../viewer/viewer';
import { PlayerControls } from './PlayerControls';
import { ZoomImage } from './ZoomImage';

interface OrvantaMediaViewerProps {
  media: ChatMessage;
  /** What Previous and Next lead to. */
  items?: readonly ChatMessage[];
  onClose: () => void;
}

/** One photo, video or sound on the whole screen. */
export function OrvantaMediaViewer({ media, items = [], onClose }: OrvantaMediaViewerProps) {
  // There may be no viewer yet, so the overlay and its background are drawn without waiting for
  // it. The media prop only says where to begin: after a step, the current item is the one in the
  // store.
  const viewer = useOpened(() => openViewer(media, items));
  return (
    <Overlay statusBarTranslucent animationType="fade" aria-label="Media" onRequestClose={onClose}>
      {/* Photos and videos are looked at in the dark, whatever the phone is set to. */}
      <ThemeColors value={darkColors}>
        <GestureHandlerRootView style={[styles.screen, { backgroundColor: '#03070E' }]}>
          {viewer && <OpenViewer viewer={viewer} onClose={onClose} />}
        </GestureHandlerRootView>
      </ThemeColors>
    </Overlay>
  );
}

/**
 * Everything that isn't an image gets the player controls, and only an image gets the hint about
 * zooming.
 */
function OpenViewer({ viewer, onClose }: { viewer: Viewer; onClose: () => void }) {
  const { top, bottom } = useSafeAreaInsets();
  const { item, notice } = useStore(viewer.store);
  // The place isn't part of the subscribed state but is asked for on each render, so it relies on
  // the useStore call above to render again after a step. With three items, index 0 disables
  // Previous and index 2 disables Next, as 2 is count - 1. A negative index disables both.
  const { index, count } = viewer.place();
  const caption = richMessagePlainFallback(item);
  const isPhoto = mediaTypeOf(item) === 'image';
  return (
    <View style={[styles.screen, { paddingTop: top, paddingBottom: bottom + spacing.small }]}>
      <Header viewer={viewer} onClose={onClose} />
      <Stage viewer={viewer} />
      <View style={styles.words}>
        {notice !== '' && (
          <Text variant="note" accessibilityLiveRegion="polite" style={styles.centred}>
            {notice}
          </Text>
        )}
        {caption !== '' && (
          <Text numberOfLines={3} style={styles.centred}>
            {caption}
          </Text>
        )}
        {isPhoto && (
          <Text variant="caption" color="mutedText" style={styles.centred}>
            Pinch to zoom · Double-tap to zoom or fit
          </Text>
        )}
      </View>
      {!isPhoto && <PlayerControls viewer={viewer} />}
      {count > 1 && (
        <View style={styles.steps}>
          <Button
            compact
            kind="link"
            label="‹ Previous"
            disabled={index <= 0}
            onPress={() => viewer.step(-1)}
          />
          <Button
            compact
            kind="link"
            label="Next ›"
            disabled={index < 0 || index === count - 1}
            onPress={() => viewer.step(1)}
          />
        </View>
      )}
    </View>
  );
}

/** Of what was recorded in a chat: such a name says nothing to people. */
const recordingName = /^(voice|video-note)-\d+\./;

/**
 * The title prefers the file name, unless the name is missing or looks like a recording. So
 * "voice-123.m4a" gives way to the general word for its kind, while "voice-memo.m4a" is shown, as
 * no digits follow the hyphen.
 */
function Header({ viewer, onClose }: { viewer: Viewer; onClose: () => void }) {
  const { item, address } = useStore(viewer.store);
  // While a task runs, a spinner replaces the save button, so a second save can't be started from
  // here.
  const { isBusy } = useTaskOf(viewer.tasks);
  const { index, count } = viewer.place();
  // An item without words of its own kind is titled like an image.
  const { title } = mediaWordsOf(item) ?? mediaWords.image;
  // The index counts from 0, so index 1 among 5 items reads "2 of 5 · ". A single item, or one
  // outside the items, gets no place.
  const place = count > 1 && index >= 0 ? `${index + 1} of ${count} · ` : '';
  return (
    <View style={styles.header}>
      <IconButton icon="close" label="Close media" color="text" onPress={onClose} />
      <View style={styles.title}>
        <Text variant="strong" numberOfLines={1}>
          {(!recordingName.test(item.mediaName ?? '') && item.mediaName) || title}
        </Text>
        <Text variant="caption" color="mutedText">
          {place}
          {title.toUpperCase()}
        </Text>
      </View>
      {isBusy ? (
        <View style={styles.saving}>
          <Spinner size={20} />
        </View>
      ) : (
        <IconButton
          icon="download-outline"
          label="Save media"
          color="text"
          disabled={!address}
          onPress={() => void viewer.save()}
        />
      )}
    </View>
  );
}

/**
 * An error replaces the whole stage, and Retry is left out when the file is gone. Otherwise the
 * spinner lies over the media instead of replacing it: the picture has to be mounted to report
 * that it is ready, and a video stays in view while it buffers. The spinner's layer lets touches
 * through to what is below.
 */
function Stage({ viewer }: { viewer: Viewer }) {
  const state = useStore(viewer.store);
  // The attempt is the key of the picture, so a new attempt mounts it afresh even when the address
  // is the same. It is also handed to fail, which tells the viewer which attempt broke.
  const { item, attempt, address, player, status, error, isGone, fits } = state;
  const type = mediaTypeOf(item);
  if (error) {
    return (
      <View style={[styles.stage, styles.middle]}>
        <Icon name="cloud-offline-outline" size={32} color="mutedText" />
        <Text color="softText" style={styles.centred}>
          {error}
        </Text>
        {!isGone && <Button compact kind="quiet" label="Retry download" onPress={viewer.retry} />}
      </View>
    );
  }
  return (
    <View style={styles.stage}>
      {type === 'image' && address && (
        <ZoomImage
          key={attempt}
          address={address}
          onReady={viewer.pictureReady}
          onError={() => viewer.fail(attempt)}
        />
      )}
      {type === 'video' && player && (
        <PlayerView player={player} fit={fits ? 'contain' : 'cover'} />
      )}
      {type === 'audio' && <Artwork progress={progressOf(status)} />}
      {(isPreparing(state) || status?.isBuffering) && (
        <View style={[StyleSheet.absoluteFill, styles.middle, styles.seeThrough]}>
          <Spinner size={40} />
          <Text variant="note" color="softText">
            {address ? 'Loading media…' : 'Preparing media…'}
          </Text>
        </View>
      )}
    </View>
  );
}

const barCount = 28;

/**
 * The bars are a fixed pattern, not the real loudness. Their heights are 12, 25, 38, 51, then 21,
 * as 13 × 4 = 52 leaves 9 after 43. None can exceed 12 + 42 = 54, which fits the row's height of
 * 56. At a progress of 0.5 the bars 0 to 14 are coloured, as 14 / 28 is exactly 0.5; at 0 the
 * first one already is.
 */
function Artwork({ progress }: { progress: number }) {
  const colors = useColors();
  return (
    <View style={[StyleSheet.absoluteFill, styles.middle]}>
      <Icon name="musical-notes" size={56} color="accent" />
      <Text variant="heading">Orvanta audio</Text>
      <View style={styles.bars}>
        {Array.from({ length: barCount }, (_, index) => (
          <View
            key={index}
            style={[
              styles.bar,
              { height: 12 + ((13 * index) % 43) },
              { backgroundColor: index / barCount <= progress ? colors.accent : colors.outline },
            ]}
          />
        ))}
      </View>
    </View>
  );
}

/**
 * The title may shrink to nothing, so a long file name is cut off instead of pushing the save
 * button out of the header.
 */
const styles = StyleSheet.create({
  screen: { flex: 1 },
  header: { flexDirection: 'row', alignItems: 'center', minHeight: 56, padding: spacing.tiny },
  title: { flex: 1, minWidth: 0, paddingHorizontal: spacing.tiny },
  saving: { width: sizes.touch, alignItems: 'center' },
  stage: { flex: 1, overflow: 'hidden' },
  middle: { alignItems: 'center', justifyContent: 'center', gap: spacing.medium, padding: 24 },
  seeThrough: { pointerEvents: 'none' },
  centred: { textAlign: 'center' },
  words: { gap: spacing.small, paddingVertical: spacing.small, paddingHorizontal: spacing.gutter },
  bars: { flexDirection: 'row', alignItems: 'center', gap: 4, height: 56 },
  bar: { width: 4, borderRadius: 2 },
  steps: {
    flexDirection: 'row',
    justifyContent: 'space-between',
    paddingHorizontal: spacing.small,
  },
});
