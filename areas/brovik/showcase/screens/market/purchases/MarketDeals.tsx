/*
 * Chooses between sales and purchases by the mode of the workspace, and offers the way to them.
 * The link counts the person's deals on the current side and sets `showsDeals` when pressed; the
 * page clears that flag again when it closes. A buyer without purchases is still led here by open
 * bargains.
 */
import { StyleSheet, View } from 'react-native';

import { useBack } from '@/navigation/useBack';
import { Card } from '@/ui/Card';
import { ListRow } from '@/ui/ListRow';
import { ScreenHeader } from '@/ui/ScreenHeader';
import { jobRequests } from '../../../../requests/jobRequests';
import { frame } from '../../../../workspace/frame';
import { useSlice, useWorkspace } from '../../../../workspace/screens/useWorkspace';
import { WorkspacePage } from '../../../../workspace/screens/WorkspacePage';
import { market } from '../../../listings/market';
import { openBargainsIn } from '../../../purchases/agreements';
import { MarketPurchases } from './MarketPurchases';
import { MarketSales } from './MarketSales';

/**
 * Decides the side for both the list and the link, so the two can't disagree about whose deals are
 * meant.
 */
const useIsBusiness = () => useSlice(frame, (now) => now.workspaceMode === 'business');

/** What the person has sold or bought, by the side of the workspace. */
export const Deals = () => (useIsBusiness() ? <MarketSales /> : <MarketPurchases />);

/** Above the listings: leads to the deals, which stand below the last of them. */
export function DealsLink() {
  const workspace = useWorkspace();
  const isBusiness = useIsBusiness();
  // The same agreements serve both sides; what differs is the field that has to hold the person's
  // own uid.
  const side = isBusiness ? 'sellerUid' : 'buyerUid';
  const deals = useSlice(
    market,
    (now) => now.marketAgreements.filter((deal) => deal[side] === workspace.me).length,
  );
  // Read in business mode too, though it isn't counted there, because hooks have to run in the
  // same order on every render.
  const bargains = useSlice(jobRequests, (now) => openBargainsIn(now.sentRequests).length);
  // What the title names.
  const count = deals || (isBusiness ? 0 : bargains);
  // Purchases come before bargains. A buyer with 2 purchases and 3 bargains sees "My Market
  // Purchases" with 2; with no purchases, "Open Bargains" with 3. A seller without sales sees no
  // link, whatever they bargain for themselves.
  if (!count) return null;
  const purchases = deals ? 'My Market Purchases' : 'Open Bargains';
  const title = isBusiness ? 'Market Sales' : purchases;
  return (
    <Card padded={false}>
      <ListRow
        inset
        chevron
        title={title}
        time={String(count)}
        onPress={() => market.change(workspace, { showsDeals: true })}
      />
    </Card>
  );
}

export function MarketDeals() {
  const workspace = useWorkspace();
  const close = () => market.change(workspace, { showsDeals: false });
  useBack(close);
  return (
    <View style={styles.page}>
      <ScreenHeader title="Market" onBack={close} />
      <WorkspacePage>
        <Deals />
      </WorkspacePage>
    </View>
  );
}

const styles = StyleSheet.create({ page: { flex: 1 } });
