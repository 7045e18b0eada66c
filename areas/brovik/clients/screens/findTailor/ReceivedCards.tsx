/*
 * Shows the business cards that tailors have sent to this client, each with its catalog and the
 * choice to save or delete it. The cards come from the receivedBusinessCards of the tailors slice,
 * and loading and emptiness are left to RecordsStatus. Saving and deleting go through tasks that
 * each card keeps for itself, so a busy card doesn't block the others. No card is removed from the
 * list here: what is shown follows from the slice.
 */
import { StyleSheet, View } from 'react-native';

import { useTask } from '@/store/useTask';
import { Avatar } from '@/ui/Avatar';
import { Badge } from '@/ui/Badge';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import type { BrovikReceivedBusinessCard } from '../../../records/people/handshakes';
import { normalizeTailorIdentity } from '../../../records/people/tailorIdentity';
import { RecordsStatus } from '../../../workspace/screens/RecordsStatus';
import { Section } from '../../../workspace/screens/Section';
import { useSlice, useWorkspace } from '../../../workspace/screens/useWorkspace';
import { findTailor } from '../../handshakes/findTailor';
import { acceptBusinessCard, deleteReceivedBusinessCard } from '../../handshakes/receivedCards';
import { tailors, tailorsLoader } from '../../handshakes/tailors';
import { CatalogButton } from './CatalogButton';

/**
 * Only the first eight are drawn, in the slice's order. When one of them leaves the slice, the
 * ninth moves up into view.
 */
const maxShown = 8;

/**
 * RecordsStatus gets the full list, not the shortened one, and the cards follow below it. With no
 * cards, its button leads to the search by setting findTailorSection to "handshake" in the
 * findTailor slice.
 */
export function ReceivedCards() {
  const workspace = useWorkspace();
  const cards = useSlice(tailors, (now) => now.receivedBusinessCards);
  return (
    <Section
      title="Business Cards"
      note="Cards from tailors land here. Save a tailor or request service directly."
    >
      <RecordsStatus
        loader={tailorsLoader}
        records={cards}
        empty={{
          icon: 'card-outline',
          title: 'No cards yet',
          note: 'Business Cards sent to you will appear here.',
          children: (
            <Button
              compact
              kind="quiet"
              label="Search Businesses"
              onPress={() => findTailor.change(workspace, { findTailorSection: 'handshake' })}
            />
          ),
        }}
      />
      {cards.slice(0, maxShown).map((card) => (
        <ReceivedCard key={card.id} card={card} />
      ))}
    </Section>
  );
}

/**
 * A single card. Its key in the list is the card's id, so the state of its two tasks stays with
 * that card when others before it go away.
 */
function ReceivedCard({ card }: { card: BrovikReceivedBusinessCard }) {
  const workspace = useWorkspace();
  // Two tasks instead of one, so that only the pressed button shows progress and a failure has its
  // own message. Each button is also disabled while the other task runs; otherwise a card could be
  // deleted in the middle of being saved.
  const saving = useTask('This card could not be saved.');
  const deleting = useTask('This card could not be deleted.');
  // The fallback also serves the avatar and the delete button's accessibility label, which names
  // the card because several "Delete" buttons can be on the screen at once.
  const name = card.businessName || 'Tailor Business';
  return (
    <Card style={styles.card}>
      <View style={styles.head}>
        <Avatar name={name} uri={card.cardImageUri} size={48} />
        <View style={styles.words}>
          <Text variant="overline" color="mutedText">
            Fashion Business Card
          </Text>
          <Text variant="strong">{name}</Text>
          <Text variant="note" color="mutedText">
            {card.shopId || 'Orvanta Tailor'}
          </Text>
          <View style={styles.state}>
            <Badge label={card.status.toUpperCase()} />
          </View>
        </View>
      </View>
      <View style={styles.buttons}>
        <CatalogButton tailor={normalizeTailorIdentity(card)} />
        <Button
          compact
          kind="quiet"
          label="Delete"
          accessibilityLabel={`Delete the card of ${name}`}
          busy={deleting.isBusy}
          disabled={saving.isBusy}
          onPress={() => deleting.run(() => deleteReceivedBusinessCard(workspace, card))}
        />
        <Button
          compact
          label="Save Tailor"
          busy={saving.isBusy}
          disabled={deleting.isBusy}
          onPress={() => saving.run(() => acceptBusinessCard(workspace, card))}
          style={styles.main}
        />
      </View>
    </Card>
  );
}

/**
 * Save is the only button with flexGrow, so it takes the space that the others leave in its line.
 */
const styles = StyleSheet.create({
  state: { alignSelf: 'flex-start', marginTop: spacing.tiny },
  card: { gap: spacing.snug },
  head: { flexDirection: 'row', alignItems: 'center', gap: spacing.snug },
  words: { flex: 1 },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.small },
  main: { flexGrow: 1 },
});
