/*
 * Shows a buyer the one listing that the market state holds as open, with its media, price, facts
 * and the request to purchase. The listing does not come as a prop: it is read from openListing,
 * and closing means setting that field to null, after which MarketScreen picks another view. The
 * header's back button and the back handling of useBack share the same close, so both ways out
 * leave the same state behind.
 */
import { StyleSheet, View } from 'react-native';

import { inWords } from '@/base/inWords';
import { useBack } from '@/navigation/useBack';
import { Badge } from '@/ui/Badge';
import { Facts } from '@/ui/records/Facts';
import { ScreenHeader } from '@/ui/ScreenHeader';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { formatAmount } from '../../../records/money/formatAmount';
import { useSlice, useWorkspace } from '../../../workspace/screens/useWorkspace';
import { WorkspacePage } from '../../../workspace/screens/WorkspacePage';
import { isFixedPrice } from '../../listings/listing';
import { market } from '../../listings/market';
import { mediaOf } from '../../works';
import { MediaPages } from './MediaPages';
import { PurchaseRequest } from './purchases/PurchaseRequest';

/** A garment on offer, for buyers. */
export function MarketListingDetail() {
  const workspace = useWorkspace();
  const listing = useSlice(market, (now) => now.openListing);
  const close = () => market.change(workspace, { openListing: null });
  useBack(close);
  // After close has set openListing to null this can render once more without a listing. The hooks
  // stand above this return because React needs them to run in the same order on each render.
  if (!listing) return null;
  // An empty string stands for "nothing to show": the filter before Facts drops such rows, so an
  // empty size note leaves no bare label. A seller whose shopId equals the sellerUid gets no Shop
  // ID row for the same reason.
  const facts = [
    { label: 'Size / Fit', value: listing.sizeNote },
    { label: 'Fabric', value: listing.material },
    { label: 'Condition', value: inWords(listing.condition) },
    { label: 'T/B', value: listing.businessName },
    // Without a business profile there is none.
    { label: 'Shop ID', value: listing.shopId === listing.sellerUid ? '' : listing.shopId },
  ];
  return (
    <View style={styles.page}>
      <ScreenHeader title={listing.title} note={listing.businessName} onBack={close} />
      <WorkspacePage>
        <View style={styles.media}>
          <MediaPages media={mediaOf(listing)} />
        </View>
        <View>
          {listing.garmentType !== listing.title && (
            <Text variant="note" color="mutedText">
              {listing.garmentType}
            </Text>
          )}
          <View style={styles.price}>
            <Text variant="title" accessibilityRole="none" style={styles.amount}>
              {formatAmount(listing.askingPrice)}
            </Text>
            <Badge label={`${listing.quantity} AVAILABLE`} />
          </View>
          <Text variant="overline" color="mutedText">
            {isFixedPrice(listing)
              ? 'Fixed price · Bargain disabled'
              : 'Bargainable · Bargain enabled'}
          </Text>
        </View>
        {listing.description !== '' && <Text color="softText">{listing.description}</Text>}
        <Facts facts={facts.filter(({ value }) => value !== '')} />
        <PurchaseRequest listing={listing} />
      </WorkspacePage>
    </View>
  );
}

/**
 * The negative margins draw the media outwards by a gutter on both sides and up by one medium
 * space. The amount takes the free width of its row, which pushes the badge with the quantity to
 * the end.
 */
const styles = StyleSheet.create({
  page: { flex: 1 },
  media: { marginTop: -spacing.medium, marginHorizontal: -spacing.gutter },
  price: { flexDirection: 'row', alignItems: 'center', gap: spacing.small },
  amount: { flex: 1 },
});
