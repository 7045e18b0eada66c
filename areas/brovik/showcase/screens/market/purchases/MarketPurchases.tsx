/*
 * Lists what a buyer has under way in the market: requests still being bargained over, then
 * agreements already made. The bargains come from the sent job requests and the purchases from the
 * market agreements, so the two lists fill independently. Each section hides itself when it has
 * nothing. Pressing an entry hands its id to `openBargain` or `openPurchase`.
 */
import { StyleSheet, View } from 'react-native';

import { Card } from '@/ui/Card';
import { Icon } from '@/ui/Icon';
import { ListRow } from '@/ui/ListRow';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { tailorOf } from '../../../../orders/clientOrders';
import { garmentNameOf, RequestPicture } from '../../../../orders/screens/client/RequestPicture';
import type { BrovikMarketAgreement } from '../../../../records/showcase/market';
import { jobRequests } from '../../../../requests/jobRequests';
import { bargainInWords } from '../../../../requests/terms';
import { Section } from '../../../../workspace/screens/Section';
import { useSlice, useWorkspace } from '../../../../workspace/screens/useWorkspace';
import { market } from '../../../listings/market';
import {
  openBargain,
  openBargainsIn,
  openPurchase,
  stepInWords,
} from '../../../purchases/agreements';
import { deliveryOf, SaleSummary } from './SaleParts';

/** What the person bargains for, and has bought. */
export const MarketPurchases = () => (
  <>
    <OpenBargains />
    <Purchases />
  </>
);

function OpenBargains() {
  const workspace = useWorkspace();
  // `openBargainsIn` narrows the sent requests down, and `DealsLink` counts with the same
  // function, so its number matches the rows here.
  const bargains = openBargainsIn(useSlice(jobRequests, (now) => now.sentRequests));
  if (!bargains.length) return null;
  return (
    <Section title="Open Bargains" note="Garments that you have asked for.">
      <Card padded={false}>
        {bargains.map((request, index) => (
          <ListRow
            key={request.id}
            inset
            chevron
            separator={index > 0}
            title={garmentNameOf(request)}
            note={tailorOf(request)}
            leading={<RequestPicture request={request} size={48} />}
            onPress={() => openBargain(workspace, request.id)}
          >
            <Text variant="caption" color="softText">
              {bargainInWords(request, 'client')}
            </Text>
          </ListRow>
        ))}
      </Card>
    </Section>
  );
}

/**
 * The buyer's own agreements, at most the first 20 in the order in which the slice holds them. The
 * link above the listings counts without that limit, so with 23 purchases it says 23 while 20
 * cards appear.
 */
function Purchases() {
  const { me } = useWorkspace();
  const agreements = useSlice(market, (now) => now.marketAgreements);
  // The slice also holds agreements in which the person is the seller, so the buyer's uid has to
  // be checked.
  const purchases = agreements.filter(({ buyerUid }) => buyerUid === me);
  if (!purchases.length) return null;
  return (
    <Section
      title="My Market Purchases"
      note="Accepted Market agreements and governed fulfilment status."
    >
      {purchases.slice(0, 20).map((purchase) => (
        <MarketPurchaseCard key={purchase.id} purchase={purchase} />
      ))}
    </Section>
  );
}

/**
 * The whole card is the touch target; the line at its foot merely looks like a link. Its amount,
 * status and progress come from `SaleSummary`, which the seller's cards use as well.
 */
function MarketPurchaseCard({ purchase }: { purchase: BrovikMarketAgreement }) {
  const workspace = useWorkspace();
  // In transit is when the buyer has something to do: record the receipt. The wording and the
  // accent colour of the link change together for it; in other states it is a plain "Open
  // Purchase".
  const isOnItsWay = purchase.fulfilmentStatus === 'in_transit';
  const color = isOnItsWay ? 'accent' : 'softText';
  return (
    <Touchable feedback="fade" onPress={() => openPurchase(workspace, purchase.id)}>
      <SaleSummary
        sale={purchase}
        note={`${deliveryOf(purchase)} · ${stepInWords(purchase.paymentStatus)}`}
      >
        <View style={styles.link}>
          <Text variant="label" color={color}>
            {isOnItsWay ? 'Open purchase to record receipt evidence' : 'Open Purchase'}
          </Text>
          <Icon name="chevron-forward" size={16} color={color} />
        </View>
      </SaleSummary>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  link: { flexDirection: 'row', alignItems: 'center', gap: 6 },
});
