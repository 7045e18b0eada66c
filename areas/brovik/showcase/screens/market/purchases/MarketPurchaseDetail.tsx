/*
 * Walks a buyer through one purchase, from paying to rating it. `DealPage` finds the agreement by
 * `openPurchaseId`, and `Purchase` decides from its payment and fulfilment status which parts
 * appear. Two more records are joined to it by id: the client order, for refunds and the rating,
 * and the proforma, for the payment link. Either may be absent, and the page then leaves out or
 * replaces what depends on it.
 */
import { StyleSheet } from 'react-native';

import { Banner } from '@/ui/Banner';
import { Card } from '@/ui/Card';
import { Facts } from '@/ui/records/Facts';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { BusinessPlace } from '../../../../clients/screens/BusinessPlace';
import { MessageButton } from '../../../../clients/screens/MessageButton';
import { clientCenter } from '../../../../money/clientCenter';
import { PaymentLink } from '../../../../money/screens/PaymentLink';
import { clientOrders } from '../../../../orders/clientOrders';
import { refundFacts } from '../../../../orders/screens/refundFacts';
import { Rating } from '../../../../proof/screens/Rating';
import { Resolution } from '../../../../proof/screens/Resolution';
import { formatAmount } from '../../../../records/money/formatAmount';
import type { BrovikMarketAgreement } from '../../../../records/showcase/market';
import { useSlice, useWorkspace } from '../../../../workspace/screens/useWorkspace';
import { market } from '../../../listings/market';
import { stepInWords, titleOfSale } from '../../../purchases/agreements';
import { DealPage } from './DealPage';
import { deliveryOf } from './SaleParts';

/** What a buyer has bought: paying, receiving, and giving it back. */
export function MarketPurchaseDetail() {
  // The open purchase is a field of the market slice, so going back means emptying that id rather
  // than leaving a route.
  const workspace = useWorkspace();
  return (
    <DealPage
      title="Market Purchase"
      id={useSlice(market, (now) => now.openPurchaseId)}
      onBack={() => market.change(workspace, { openPurchaseId: '' })}
    >
      {(purchase) => <Purchase purchase={purchase} />}
    </DealPage>
  );
}

function Purchase({ purchase }: { purchase: BrovikMarketAgreement }) {
  const { listingSnapshot: garment, paymentStatus, fulfilmentStatus } = purchase;
  // Sold to somebody else: the banner appears, and both payment and `Resolution` are withheld. The
  // facts and the message button stay, so the buyer can still ask the seller about it.
  const isGone = fulfilmentStatus === 'sold_out';
  // Shared by the message button and the pickup place, so both address the same business under the
  // same name. The name comes from the listing as it was kept with the agreement.
  const seller = {
    uid: purchase.sellerUid,
    name: garment.businessName || 'Tailor Business',
  };
  // The pickup place appears once the garment is paid for and goes when receipt is confirmed. An
  // unpaid pickup, or a delivery at any point, doesn't show it.
  const isToBeFetched =
    purchase.deliveryMethod !== 'delivery' &&
    paymentStatus === 'paid' &&
    !purchase.receiptConfirmedAt;
  // The order points to the agreement, not the other way round, so it has to be searched for.
  // Until one is found there are no refund facts, and a delivered purchase can't be rated yet.
  const order = useSlice(clientOrders, (now) =>
    now.clientOrders.find(({ marketAgreementId }) => marketAgreementId === purchase.id),
  );
  return (
    <>
      <Card style={styles.summary}>
        <Facts
          facts={[
            { label: 'Purchase', value: titleOfSale(purchase) },
            { label: 'T/B', value: seller.name },
            { label: 'Amount', value: formatAmount(purchase.totalAmount) },
            { label: 'Delivery', value: deliveryOf(purchase) },
            ...(purchase.deliveryAddress
              ? [{ label: 'Your address', value: purchase.deliveryAddress }]
              : []),
            { label: 'Payment', value: stepInWords(paymentStatus) },
            ...(order ? refundFacts(order) : []),
            { label: 'Agreement', value: purchase.id },
          ]}
        />
        <MessageButton partner={seller} />
      </Card>
      {isToBeFetched && <BusinessPlace {...seller} title="PICK IT UP AT" />}
      {isGone && <Banner kind="info" message="This garment has been sold to somebody else." />}
      {!isGone && paymentStatus === 'unpaid' && <Payment purchase={purchase} />}
      {!isGone && (
        <Resolution
          type="market"
          transaction={purchase}
          isOnItsWay={fulfilmentStatus === 'in_transit'}
        />
      )}
      {order && fulfilmentStatus === 'delivered' && <Rating order={order} />}
    </>
  );
}

/** Leads to the invoice, once the seller has sent it. */
function Payment({ purchase }: { purchase: BrovikMarketAgreement }) {
  // The agreement carries the proforma's id in `piId`. As long as that id is unset, or the
  // proforma isn't in the slice, the search finds nothing and the buyer reads what comes next
  // instead of getting a link.
  const invoice = useSlice(clientCenter, ({ clientProformas }) =>
    clientProformas.find(({ id }) => id === purchase.piId),
  );
  if (!invoice) {
    return (
      <Text variant="note" color="mutedText">
        The T/B sends you the Proforma Invoice next. You pay it in full through Cofra.
      </Text>
    );
  }
  return <PaymentLink invoice={invoice} />;
}

const styles = StyleSheet.create({ summary: { gap: spacing.snug } });
