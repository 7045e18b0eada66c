/*
 * Shows one picture of a document, with its caption and a full-screen viewer. usePicture takes an
 * address already at hand or opens the picture with the keys from the PictureKeys context, and
 * reports loading, ready or unavailable. RichImage draws a box of the final size for each of these
 * states, and pressing the box after a failure starts another attempt.
 */
import { Image } from 'expo-image';
import { createContext, useContext, useEffect, useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';

import { PictureViewer } from '@/ui/PictureViewer';
import { Spinner } from '@/ui/Spinner';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { radii, spacing, useColors } from '@/ui/theme';
import type { RichImageAttributes } from '../../document/records';
import type { MediaKey } from '../../pictures/mediaFile';
import { openRichPicture, richPictureAtHand } from '../../pictures/openPicture';
import { pictureSizeOf } from './pictureSize';

/** The keys that may open the pictures of a document, the likeliest first. */
export const PictureKeys = createContext<() => Promise<MediaKey[]>>(async () => []);

/**
 * An address exists only in the ready state, so the type forces a check of `state` before it is
 * used.
 */
type Shown = { state: 'loading' | 'unavailable' } | { state: 'ready'; address: string };

/** What there is of a picture. `retry` begins anew after a failure. */
function usePicture(picture: RichImageAttributes): [Shown, retry: () => void] {
  const keysOf = useContext(PictureKeys);
  const [attempt, setAttempt] = useState(0);
  // The outcome is stored with the name of the attempt it belongs to, so that one from an earlier
  // picture or attempt can be told apart.
  const [result, setResult] = useState<{ of: string; shown: Shown } | null>(null);
  // Contains the attempt number, so a retry changes the name even though the address stays the
  // same, and that runs the effect again.
  const name = `${attempt} ${picture.mediaUrl || picture.src}`;
  const atHand = richPictureAtHand(picture);
  useEffect(() => {
    // A picture already at hand is shown in the first render, with no spinner in between.
    if (atHand) return;
    let isCurrent = true;
    const finish = (shown: Shown) => isCurrent && setResult({ of: name, shown });
    openRichPicture(picture, keysOf).then(
      (address) => finish({ state: 'ready', address }),
      (error: unknown) => {
        console.warn('[OrvantaRTF] inline image decryption failed', reasonOf(error));
        finish({ state: 'unavailable' });
      },
    );
    // The opening itself is not cancelled; its outcome is merely dropped once the picture has
    // changed or left the screen.
    return () => {
      isCurrent = false;
    };
  }, [name, atHand, picture, keysOf]);
  const retry = () => setAttempt(attempt + 1);
  if (atHand) return [{ state: 'ready', address: atHand }, retry];
  // A result under another name counts as loading, so a retry brings the spinner back at once
  // without resetting any state.
  return [result?.of === name ? result.shown : { state: 'loading' }, retry];
}

/** Without the address, which would tell where somebody's picture is. */
function reasonOf(error: unknown): string {
  const reason = error instanceof Error ? error.message : 'Unknown error';
  return reason.slice(0, 140).replace(/https?:\/\/\S+/gi, '[url]');
}

interface RichImageProps {
  picture: RichImageAttributes;
  maxWidth: number;
}

/** A picture among the words. It takes its room at once, so that nothing moves when it comes. */
export function RichImage({ picture, maxWidth }: RichImageProps) {
  const colors = useColors();
  const [shown, retry] = usePicture(picture);
  const [isOpen, setOpen] = useState(false);
  // For a picture of 240 by 480 with 200 to spare, the width becomes 200 and the height 400. That
  // is more than 1.5 times the width, so it is cropped to a height of 240.
  const { width, height, isCropped } = pictureSizeOf(picture, maxWidth);
  const { align, alt, caption } = picture;
  // A missing or unknown alignment falls back to the left.
  const place = { alignSelf: align === 'center' || align === 'right' ? sides[align] : sides.left };
  return (
    <View style={[styles.figure, place, { width }]}>
      {shown.state === 'ready' ? (
        <Pressable
          accessibilityRole="imagebutton"
          accessibilityLabel={alt || caption || 'Expand rich image'}
          onPress={() => setOpen(true)}
          onLongPress={() => setOpen(true)}
        >
          <Image
            source={shown.address}
            recyclingKey={shown.address}
            contentFit={isCropped ? 'cover' : 'contain'}
            style={[styles.picture, { width, height }]}
          />
        </Pressable>
      ) : (
        <Touchable
          accessibilityLabel={shown.state === 'loading' ? 'Loading image' : 'Image unavailable'}
          accessibilityHint={shown.state === 'loading' ? undefined : 'Tries again'}
          disabled={shown.state === 'loading'}
          onPress={retry}
          style={[styles.picture, styles.box, { height, backgroundColor: colors.bubbleInset }]}
        >
          {shown.state === 'loading' ? (
            <Spinner size={18} />
          ) : (
            <Text variant="caption" color="bubbleNote" style={styles.words}>
              Image unavailable
            </Text>
          )}
        </Touchable>
      )}
      {caption !== '' && (
        <Text variant="caption" color="bubbleNote" style={styles.caption}>
          {caption}
        </Text>
      )}
      {isOpen && shown.state === 'ready' && (
        <PictureViewer address={shown.address} onClose={() => setOpen(false)} />
      )}
    </View>
  );
}

const sides = { left: 'flex-start', center: 'center', right: 'flex-end' } as const;

const styles = StyleSheet.create({
  figure: { maxWidth: '100%', marginVertical: spacing.tiny },
  picture: { maxWidth: '100%', borderRadius: radii.tile, overflow: 'hidden' },
  box: { alignItems: 'center', justifyContent: 'center', padding: spacing.small },
  words: { textAlign: 'center' },
  caption: { marginTop: spacing.tiny },
});
