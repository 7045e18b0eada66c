/*
 * Shows one side of a card over the whole screen, turned by 90 degrees when that lets it be
 * larger. The size is worked out first in the card's own upright terms, then the box is centred
 * and rotated about its middle. The caller owns the picture and the side, so a press just asks for
 * a turn, and a spinner fills the box while uri is ''.
 */
import { Image } from 'expo-image';
import { StyleSheet, useWindowDimensions, View } from 'react-native';

import { usePhoneInsets } from '@/ui/ClearAbove';
import { IconButton } from '@/ui/IconButton';
import { Overlay } from '@/ui/Overlay';
import { Spinner } from '@/ui/Spinner';
import { Touchable } from '@/ui/Touchable';
import { sizes, spacing, useColors } from '@/ui/theme';

interface CardZoomProps {
  label: string;
  /** "" while it loads. */
  uri: string;
  /** The card's width, divided by its height. */
  ratio: number;
  onTurn: () => void;
  onClose: () => void;
}

/** A card as large as the screen, along its longer side. A press turns it over. */
export function CardZoom({ label, uri, ratio, onTurn, onClose }: CardZoomProps) {
  const { background } = useColors();
  const { top, bottom } = usePhoneInsets();
  const window = useWindowDimensions();
  // The touch height comes off twice, above and below, so the centred card leaves a strip for the
  // close button at the top.
  const room = {
    width: window.width - 2 * spacing.small,
    height: window.height - top - bottom - 2 * sizes.touch,
  };
  // Compares two yes-or-no answers: is the card wide, and is the room wide? A square card counts
  // as not wide.
  const isSideways = ratio > 1 !== room.width > room.height;
  const [along, across] = isSideways ? [room.height, room.width] : [room.width, room.height];
  // In a room of 360 × 640, a card of ratio 1.75 lies sideways: along is 640 and across 360, so
  // the width is min(640, 630) = 630 and the height 360.
  const width = Math.min(along, across * ratio);
  return (
    <Overlay
      aria-label={label}
      animationType="fade"
      backdropColor={background}
      onRequestClose={onClose}
    >
      <View style={[styles.page, { backgroundColor: background }]}>
        <Touchable
          feedback="fade"
          accessibilityLabel="Turn the card over"
          onPress={onTurn}
          style={[
            styles.card,
            {
              width,
              height: width / ratio,
              left: (window.width - width) / 2,
              top: (window.height + top - bottom - width / ratio) / 2,
            },
            isSideways && { transform: [{ rotate: '90deg' }] },
          ]}
        >
          {uri ? <Image source={uri} style={styles.picture} /> : <Spinner />}
        </Touchable>
        <View style={[styles.close, { top }]}>
          <IconButton icon="close" label="Close card" onPress={onClose} />
        </View>
      </View>
    </Overlay>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, overflow: 'hidden' },
  // Before it lies on its side, it is wider than the screen.
  card: { position: 'absolute', alignItems: 'center', justifyContent: 'center' },
  picture: { width: '100%', height: '100%' },
  close: { position: 'absolute', right: spacing.small },
});
