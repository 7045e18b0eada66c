/*
 * Shows the saved cards as a list of rows, with a refresh button and a status block above. The
 * rows come from the studio's card store, so a change there redraws the list. Pressing a row hands
 * the card to openCard. Each row carries a small front view: a fetched picture once there is one,
 * and until then a drawing of the design at the same size.
 */
import { Image } from 'expo-image';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import type { BcgCardRecord } from '@/contract/cards/records';
import { Card } from '@/ui/Card';
import { IconButton } from '@/ui/IconButton';
import { ListRow } from '@/ui/ListRow';
import { ListStatus } from '@/ui/ListStatus';
import { Spinner } from '@/ui/Spinner';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { openCard } from '../../studio/library';
import { fetchThumbnail, hasPictures } from '../../studio/thumbnails';
import { BcgCardCanvas, heightFor } from '../canvas/BcgCardCanvas';
import { useIsBusy, useStudio } from '../studioContext';

export function MyCards() {
  const studio = useStudio();
  const cards = useStore(studio.cards.store, ({ rows }) => rows);
  const disabled = useIsBusy();
  // Tells which row gets the spinner. It is not cleared after opening; the spinner goes because it
  // also needs the studio to be busy.
  const [openedId, setOpenedId] = useState('');
  return (
    <View style={styles.section}>
      <View style={styles.heading}>
        <Text variant="heading" style={styles.fill}>
          My card designs
        </Text>
        <IconButton
          icon="refresh"
          label="Retry"
          size={20}
          disabled={disabled}
          onPress={() => void studio.cards.refresh()}
        />
      </View>
      <ListStatus
        list={studio.cards}
        empty={{
          icon: 'card-outline',
          title: 'Your saved business cards will appear here.',
          note: 'Create a card to begin.',
        }}
      />
      {cards.length > 0 && (
        <Card padded={false}>
          {cards.map((card, place) => (
            <ListRow
              key={card.id}
              inset
              chevron
              separator={place > 0}
              title={card.title}
              note={describe(card)}
              leading={<Thumbnail card={card} />}
              trailing={disabled && openedId === card.id && <Spinner size={20} />}
              onPress={() => {
                setOpenedId(card.id);
                void openCard(studio, card);
              }}
            />
          ))}
        </Card>
      )}
    </View>
  );
}

const describe = ({ version, design, status }: BcgCardRecord) =>
  `Revision ${version} · ${design?.orientation ?? 'landscape'} · ${status}`;

/** Cards of all shapes fit in here, and so stand in line. */
const frame = { width: 84, height: 48 };

/**
 * Scales the card to fit the frame without distortion. The height at full frame width tells how
 * far the width must shrink: a 1050 × 600 card is 48 high at 84 wide and keeps 84, while a 600 ×
 * 1050 card would be 147 high, so its width becomes 48 × 84 / 147, about 27.
 */
function Thumbnail({ card }: { card: BcgCardRecord }) {
  const { design } = card;
  const width = Math.min(
    frame.width,
    (frame.height * frame.width) / heightFor(frame.width, design),
  );
  const size = { width, height: heightFor(width, design) };
  // Stays '' when the card has no pictures to fetch or the fetch fails, and the drawing then
  // remains.
  const [picture, setPicture] = useState('');
  useEffect(() => {
    // Until it is here, and without a connection, the drawing has frames in place of the pictures.
    if (hasPictures(card)) fetchThumbnail(card).then(setPicture, () => {});
  }, [card]);
  return (
    <View aria-hidden style={styles.thumbnail}>
      {picture ? (
        <Image source={picture} style={size} />
      ) : (
        <BcgCardCanvas document={design} side="front" width={width} />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  section: { gap: spacing.small },
  heading: { flexDirection: 'row', alignItems: 'center' },
  fill: { flex: 1 },
  thumbnail: {
    alignItems: 'center',
    justifyContent: 'center',
    ...frame,
  },
});
