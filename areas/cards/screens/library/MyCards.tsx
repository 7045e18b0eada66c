import { StyleSheet, View } from 'react-native';

import type { BcgCardRecord } from '@/contract/cards/records';
import { Card } from '@/ui/Card';
import { IconButton } from '@/ui/IconButton';
import { ListRow } from '@/ui/ListRow';
import { LoadingState } from '@/ui/LoadingState';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { loadCards, openCard } from '../../studio/library';
import { isDisabled } from '../../studio/studio';
import { BcgCardCanvas, heightFor } from '../canvas/BcgCardCanvas';
import { useStudio, useStudioState } from '../studioContext';

export function MyCards() {
  const studio = useStudio();
  const cards = useStudioState((state) => state.cards);
  const isLoading = useStudioState((state) => state.isLoading);
  const disabled = useStudioState(isDisabled);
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
          onPress={() => void loadCards(studio)}
        />
      </View>
      {cards && cards.length > 0 && (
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
              onPress={() => void openCard(studio, card)}
            />
          ))}
        </Card>
      )}
      {isLoading && !cards?.length && <LoadingState label="Loading your cards" />}
      {!isLoading && cards?.length === 0 && (
        <Text variant="note" color="mutedText">
          Your saved business cards will appear here. Create a card to begin.
        </Text>
      )}
    </View>
  );
}

const describe = ({ version, design, status }: BcgCardRecord) =>
  `Revision ${version} · ${design?.orientation ?? 'landscape'} · ${status}`;

/** As wide as high, so that cards of all shapes stand in line. */
const thumbnailWidth = 84;
const thumbnailHeight = 48;

function Thumbnail({ card: { design } }: { card: BcgCardRecord }) {
  const fitting = (thumbnailHeight / heightFor(thumbnailWidth, design)) * thumbnailWidth;
  return (
    <View style={styles.thumbnail}>
      <BcgCardCanvas document={design} side="front" width={Math.min(thumbnailWidth, fitting)} />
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
    width: thumbnailWidth,
    height: thumbnailHeight,
  },
});
