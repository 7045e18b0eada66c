/*
 * Draws a side of a received card in a frame of the card's own proportions, and opens the zoom on
 * a press. The caller supplies the face and turns it; the one thing kept here is whether the zoom
 * is open. Turning inside the zoom therefore changes the picture in the frame behind it too.
 */
import { Image } from 'expo-image';
import { useState } from 'react';
import { StyleSheet } from 'react-native';

import type { BcgContactCard } from '@/contract/cards/records';
import { Spinner } from '@/ui/Spinner';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { radii } from '@/ui/theme';
import { CardZoom } from './CardZoom';
import type { Face } from './useFace';

interface FacePictureProps {
  card: BcgContactCard;
  /**
   * With uri and error both '', the face counts as loading and the spinner shows. The frame cannot
   * be pressed until there is a uri.
   */
  face: Face;
  onTurn: () => void;
}

/** A side of a card over the full width. A press shows it larger. */
export function FacePicture({ card, face: { uri, error }, onTurn }: FacePictureProps) {
  const [isZoomed, setZoomed] = useState(false);
  const { width, height } = card.design.dimensions;
  // A missing or zero dimension would give no usable aspect ratio, so 1.75 steps in, the same
  // shape as 1050 × 600.
  const ratio = width && height ? width / height : 1.75;
  return (
    <>
      <Touchable
        accessibilityLabel="Zoom published business card"
        disabled={!uri}
        onPress={() => setZoomed(true)}
        style={[styles.frame, { aspectRatio: ratio }]}
      >
        {uri !== '' && <Image source={uri} style={styles.picture} />}
        {!uri && !error && <Spinner />}
        {error !== '' && (
          <Text variant="note" color="dangerText">
            Card preview is not available.
          </Text>
        )}
      </Touchable>
      {isZoomed && (
        <CardZoom
          label={card.title}
          uri={uri}
          ratio={ratio}
          onTurn={onTurn}
          onClose={() => setZoomed(false)}
        />
      )}
    </>
  );
}

const styles = StyleSheet.create({
  frame: {
    alignItems: 'center',
    justifyContent: 'center',
    overflow: 'hidden',
    borderRadius: radii.medium,
  },
  picture: { width: '100%', height: '100%' },
});
