/*
 * Draws one market listing as a row with cover, price, tags and media counts, for buyers and for
 * its seller. `isOwn` switches three things: what a press opens, what the last line says, and
 * whether the edit and pause buttons appear. Pressing leads a seller to the listing form and a
 * buyer to the listing itself. Status changes run as a task in `OwnActions`, so each card has its
 * own busy state.
 */
import { StyleSheet, View } from 'react-native';

import { counted } from '@/base/inWords';
import { useTask } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { ownDirection, Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { radii, spacing, useColors } from '@/ui/theme';
import { formatAmount } from '../../../records/money/formatAmount';
import type { BrovikMarketListing } from '../../../records/showcase/market';
import { workspaceAlert } from '../../../workspace/alerts';
import { useWorkspace } from '../../../workspace/screens/useWorkspace';
import { isFixedPrice } from '../../listings/listing';
import { editMarketListing } from '../../listings/listingForm';
import { openListing } from '../../listings/market';
import { toggleListingStatus } from '../../listings/saveListing';
import { coverOf, mediaOf } from '../../works';
import { GarmentCover } from '../GarmentCover';

/**
 * Both flags come from the list: `isFirst` from the row's index, `isOwn` from the workspace being
 * a business. The card itself does not compare the listing's owner with the user.
 */
interface MarketListingCardProps {
  listing: BrovikMarketListing;
  /** Has no line above it. */
  isFirst: boolean;
  /** For the seller, who can change it. */
  isOwn: boolean;
}

export function MarketListingCard({ listing, isFirst, isOwn }: MarketListingCardProps) {
  const colors = useColors();
  const workspace = useWorkspace();
  // `sizeNote` and `material` become tags, and an empty one is dropped rather than leaving a blank
  // box. When title and garment type are equal, the second line gives the business name alone, so
  // "Agbada" is not printed twice.
  const { title, garmentType, businessName, sizeNote, material, quantity } = listing;
  const media = mediaOf(listing);
  // Videos are whatever is not an image: 5 media with 3 images are counted as 3 photos and 2
  // videos. The same total picks the cover's icon, a play sign when there are media and a shirt
  // when there are none.
  const photos = media.filter(({ type }) => type === 'image').length;
  // Shared by the card and the Edit button, so for a seller both open the same form. `void` marks
  // the promise of `openListing` as deliberately not awaited.
  const open = () =>
    isOwn ? editMarketListing(workspace, listing) : void openListing(workspace, listing);
  return (
    <View style={styles.card}>
      {!isFirst && <View style={[styles.separator, { backgroundColor: colors.border }]} />}
      <Touchable feedback="fade" onPress={open} style={styles.row}>
        <GarmentCover
          cover={coverOf(listing)}
          // Videos don't play here.
          icon={media.length ? 'play-circle' : 'shirt-outline'}
          style={styles.cover}
        />
        <View style={styles.words}>
          <Text variant="strong" numberOfLines={1} style={ownDirection}>
            {title}
          </Text>
          <Text variant="note" color="mutedText" numberOfLines={1} style={ownDirection}>
            {/* Most are called after their type. */}
            {garmentType === title ? businessName : `${garmentType} · ${businessName}`}
          </Text>
          <View style={styles.price}>
            <Text variant="heading" accessibilityRole="none">
              {formatAmount(listing.askingPrice)}
            </Text>
            <Text variant="overline" color="mutedText">
              {isFixedPrice(listing) ? 'Fixed' : 'Bargainable'}
            </Text>
          </View>
          <View style={styles.tags}>
            {[sizeNote, material].filter(Boolean).map((tag, index) => (
              <View key={index} style={[styles.tag, { backgroundColor: colors.raised }]}>
                <Text variant="caption" color="softText" numberOfLines={1}>
                  {tag}
                </Text>
              </View>
            ))}
          </View>
          <View style={styles.foot}>
            <Text variant="caption" color="mutedText" style={styles.media}>
              {[counted(photos, 'photo'), counted(media.length - photos, 'video')].join(' · ')}
            </Text>
            <Text variant="caption" color="mutedText">
              {isOwn ? stateOf(listing) : `${quantity} AVAILABLE`}
            </Text>
          </View>
        </View>
      </Touchable>
      {isOwn && <OwnActions listing={listing} onEdit={open} />}
    </View>
  );
}

/** "ACTIVE" */
const stateOf = ({ status, quantity }: BrovikMarketListing): string =>
  quantity > 0 ? status.toUpperCase() : 'SOLD OUT';

/**
 * Rendered only for the seller's own listings. The status line above these buttons reads "SOLD
 * OUT" at a quantity of 0 whatever the status is, and otherwise shows the status in capitals, such
 * as "ACTIVE".
 */
interface OwnActionsProps {
  listing: BrovikMarketListing;
  onEdit: () => void;
}

function OwnActions({ listing, onEdit }: OwnActionsProps) {
  const workspace = useWorkspace();
  // A failure is reported through a workspace alert, as the card has no room of its own for a
  // message. The text given first is the task's general message for a failed update.
  const toggling = useTask('Unable to update listing.', {
    onFailure: (problem) => workspaceAlert(workspace, 'error', 'Market Listing', problem),
  });
  // Follows the status alone, not the quantity: an active listing that is sold out still offers
  // "Pause". Every status other than `active` offers "Go Live". The label only announces the
  // change; the toggle gets the listing and works out the new status itself.
  const change = listing.status === 'active' ? 'Pause' : 'Go Live';
  return (
    <ButtonRow>
      <Button
        compact
        kind="quiet"
        label="Edit"
        accessibilityLabel={`Edit ${listing.title}`}
        onPress={onEdit}
      />
      <Button
        compact
        kind="quiet"
        label={change}
        accessibilityLabel={`${change} ${listing.title}`}
        busy={toggling.isBusy}
        onPress={() => void toggling.run(() => toggleListingStatus(workspace, listing))}
      />
    </ButtonRow>
  );
}

/**
 * The separator is positioned absolutely, so it takes no part in the card's gap and the first
 * card, which lacks it, keeps the same spacing. `minWidth: 0` lets long titles shrink and be cut
 * off instead of widening the row. The automatic top margin on `foot` pushes the counts to the
 * bottom of the column, level with the cover's lower edge when the text is shorter than the
 * picture.
 */
const styles = StyleSheet.create({
  card: { gap: 10, marginHorizontal: spacing.gutter, paddingVertical: spacing.snug },
  row: { flexDirection: 'row', gap: 14 },
  separator: { position: 'absolute', top: 0, left: 0, right: 0, height: 1 },
  cover: { width: 112, height: 148, borderRadius: radii.medium },
  words: { flex: 1, minWidth: 0, gap: 2 },
  price: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'baseline', columnGap: 8 },
  tags: { flexDirection: 'row', flexWrap: 'wrap', gap: 6, marginTop: spacing.tiny },
  tag: { maxWidth: '100%', paddingHorizontal: 8, paddingVertical: 3, borderRadius: radii.small },
  foot: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    columnGap: spacing.small,
    marginTop: 'auto',
    paddingTop: spacing.small,
  },
  media: { flexGrow: 1 },
});
