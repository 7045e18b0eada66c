/*
 * Draws the market as one scrolling list: heading and search on top, listing cards in the middle,
 * deals or loading state at the end. Sellers and buyers share it, and the workspace mode decides
 * the texts, the actions and which listings pass the filter. Rows are narrowed on the device from
 * what the `market` slice has loaded, while reaching the end asks for more. When no row is left,
 * `NoListings` works out whether that means an error, a running search or a truly empty market.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { Banner } from '@/ui/Banner';
import { Button } from '@/ui/Button';
import { dragDismissal } from '@/ui/dragDismissal';
import { ErrorState } from '@/ui/ErrorState';
import { LoadingState } from '@/ui/LoadingState';
import { SearchField } from '@/ui/SearchField';
import { Spinner } from '@/ui/Spinner';
import { SteadyList } from '@/ui/SteadyList';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { usePull } from '@/ui/usePull';
import { frame } from '../../../workspace/frame';
import { RecordsStatus } from '../../../workspace/screens/RecordsStatus';
import { useSlice, useWorkspace } from '../../../workspace/screens/useWorkspace';
import { isFound, isOnOffer } from '../../listings/listing';
import { openNewListing } from '../../listings/listingForm';
import { isSearching, loadMoreListings, market, marketFeed } from '../../listings/market';
import { MarketListingCard } from './MarketListingCard';
import { BuyerInterestCount } from './purchases/BuyerInterest';
import { Deals, DealsLink } from './purchases/MarketDeals';

const introductions = {
  business: 'List ready-to-wear garments for Orvanta buyers with fixed or bargainable T/B pricing.',
  individual: 'Ready-to-wear garments, straight from tailors.',
};

const invitations = {
  business: 'List your first ready-to-wear garment, and buyers will find it here.',
  individual: 'Ready-to-wear garments from T/B sellers will appear here.',
};

/**
 * Exactly 1000 is still printed as a number; 1001 becomes "1,000+".
 */
const shownCount = (count: number) => (count > 1000 ? '1,000+' : count);

/** The listings, with what was bought and sold below them. */
export function MarketBrowse() {
  const workspace = useWorkspace();
  const now = useSlice(market, (state) => state);
  const isBusiness = useSlice(frame, ({ workspaceMode }) => workspaceMode === 'business');
  // Every mode other than business, an unset one included, counts as individual.
  const mode = isBusiness ? 'business' : 'individual';
  const pull = usePull(workspace.refresh);
  const { marketSearch, marketError } = now;
  // Listings loaded for the other mode are ignored, so after a switch a seller's rows do not
  // appear in a buyer's list. The list counts as empty until `loadedMode` matches.
  const loaded = now.loadedMode === mode ? now.marketListings : [];
  // Sellers see all their loaded listings, buyers only those on offer. The search text is applied
  // here too, so rows shrink at once while typing, before any answer arrives.
  const rows = loaded.filter(
    (listing) => (isBusiness || isOnOffer(listing)) && isFound(listing, marketSearch),
  );
  const isBusy = isSearching(now);
  // Compares the loaded listings, not the visible rows, with the total. If 40 of 40 are loaded and
  // the filter hides 5, the list is complete; measured by its 35 rows it would wait for more for
  // ever. During a search this stays false.
  const hasMore = !isBusy && loaded.length < now.listingCount;
  // Back from a garment, the list goes on where it was.
  const [lastAt] = useState(() => rows.findIndex(({ id }) => id === now.lastListingId));

  // While a search runs the total may still belong to the earlier words, so the visible rows are
  // counted instead.
  const count = isBusy ? rows.length : now.listingCount;
  // A search leaves the room above the keyboard to what it finds.
  const isWhole = marketSearch === '';
  // Kept as an element rather than a component made inside the render, which would be a new type
  // each time and would remount the search field, losing its focus.
  const header = (
    <View style={styles.header}>
      <View>
        <View style={styles.line}>
          <Text variant="title" style={styles.title}>
            Market
          </Text>
          {count > 0 && (
            <Text variant="overline" color="mutedText">
              {`${shownCount(count)} ${count === 1 ? 'Listing' : 'Listings'}`}
            </Text>
          )}
        </View>
        {isWhole && (
          <Text variant="note" color="mutedText">
            {introductions[mode]}
          </Text>
        )}
      </View>
      <SearchField
        value={marketSearch}
        busy={isBusy && !marketError}
        placeholder="Search garment, fabric or T/B"
        onChangeText={(text) => market.change(workspace, { marketSearch: text })}
      />
      {isWhole && isBusiness && (
        <View style={styles.actions}>
          <Button
            compact
            icon="add"
            label="List Garment"
            onPress={() => openNewListing(workspace)}
            style={styles.title}
          />
          <BuyerInterestCount />
        </View>
      )}
      {isWhole && <DealsLink />}
      {marketError !== '' && rows.length > 0 && <Banner kind="warning" message={marketError} />}
    </View>
  );
  // The list starts at the remembered row only from index 2 on. For the first two rows, or -1 when
  // the listing is not found, it starts at the top with the header in view. The position is worked
  // out once, at mount, so later loading or searching does not move it. A load error shows in the
  // header when there are rows, and again at the end with a retry if more remain.
  return (
    <SteadyList
      data={rows}
      initialScrollIndex={lastAt > 1 ? lastAt : undefined}
      keyExtractor={({ id }) => id}
      renderItem={({ item, index }) => (
        <MarketListingCard listing={item} isFirst={index === 0} isOwn={isBusiness} />
      )}
      ListHeaderComponent={header}
      ListEmptyComponent={<NoListings onRetry={pull.onRefresh} />}
      ListFooterComponent={
        <View style={styles.footer}>
          {/* What follows the last listing would be pushed away by those that still load. */}
          {!hasMore && <Deals />}
          {hasMore && !marketError && <Spinner />}
          {hasMore && marketError !== '' && (
            <ErrorState title={marketError} onRetry={() => void loadMoreListings(workspace)} />
          )}
        </View>
      }
      onEndReached={() => void loadMoreListings(workspace)}
      {...pull}
      keyboardShouldPersistTaps="handled"
      keyboardDismissMode={dragDismissal}
    />
  );
}

/**
 * The order of the checks matters: a failed load comes first, since an empty list would otherwise
 * look like a market without garments, and a running search comes before any claim that nothing
 * was found. Only then is the empty state drawn, with a hint to try other words if the search
 * holds more than spaces.
 */
function NoListings({ onRetry }: { onRetry: () => void }) {
  const now = useSlice(market, (state) => state);
  const mode = useSlice(frame, ({ workspaceMode }) => workspaceMode ?? 'individual');
  if (now.marketError) return <ErrorState title={now.marketError} onRetry={onRetry} />;
  if (isSearching(now)) return <LoadingState />;
  const note = now.marketSearch.trim() ? 'Try other words.' : invitations[mode];
  return (
    <RecordsStatus
      loader={marketFeed}
      records={[]}
      empty={{ icon: 'storefront-outline', title: 'No Market listings', note }}
    />
  );
}

/**
 * `title` is shared by the heading and the "List Garment" button; both take the width their
 * neighbour leaves.
 */
const styles = StyleSheet.create({
  header: { gap: 14, padding: spacing.gutter, paddingTop: spacing.medium, paddingBottom: 0 },
  line: { flexDirection: 'row', alignItems: 'baseline', gap: spacing.small },
  title: { flex: 1 },
  actions: { flexDirection: 'row', gap: spacing.small },
  footer: { padding: spacing.gutter, gap: spacing.snug },
});
