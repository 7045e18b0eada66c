import { StyleSheet, View } from 'react-native';

import { firstText } from '@/base/fields';
import { useBack } from '@/navigation/useBack';
import { Banner } from '@/ui/Banner';
import { Card } from '@/ui/Card';
import { EmptyState } from '@/ui/EmptyState';
import { LoadingState } from '@/ui/LoadingState';
import { Facts } from '@/ui/records/Facts';
import { RecordHeader } from '@/ui/records/RecordHeader';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { clientCenter } from '../../../../money/clientCenter';
import { PaymentLink } from '../../../../money/screens/PaymentLink';
import { labelOfStatus } from '../../../../orders/orderFacts';
import { Resolution } from '../../../../proof/screens/Resolution';
import { formatAmount } from '../../../../records/money/formatAmount';
import type { BrovikMarketAgreement } from '../../../../records/showcase/market';
import { useSlice, useWorkspace } from '../../../../workspace/screens/useWorkspace';
import { WorkspacePage } from '../../../../workspace/screens/WorkspacePage';
import { market } from '../../../listings/market';
import { stepInWords, titleOfSale } from '../../../purchases/agreements';
import { colorOfStep, deliveryOf } from './SaleParts';

/** What a buyer has bought: paying, receiving, and giving it back. */
export function MarketPurchaseDetail() {
  const workspace = useWorkspace();
  const purchase = useSlice(market, (now) =>
    now.marketAgreements.find(({ id }) => id === now.openPurchaseId),
  );
  const isLoading = useSlice(market, (now) => now.marketLoading);
  const close = () => market.change(workspace, { openPurchaseId: '' });
  useBack(close);
  return (
    <View style={styles.page}>
      <RecordHeader
        title="Market Purchase"
        note={purchase && titleOfSale(purchase)}
        state={purchase && labelOfStatus(purchase.fulfilmentStatus)}
        stateColor={purchase && colorOfStep(purchase)}
        onBack={close}
      />
      <WorkspacePage>
        {purchase ? (
          <Purchase purchase={purchase} />
        ) : isLoading ? (
          <LoadingState />
        ) : (
          <EmptyState icon="bag-outline" title="This purchase could not be loaded." />
        )}
      </WorkspacePage>
    </View>
  );
}

function Purchase({ purchase }: { purchase: BrovikMarketAgreement }) {
  const { listingSnapshot: garment, paymentStatus, fulfilmentStatus } = purchase;
  const isGone = fulfilmentStatus === 'sold_out';
  return (
    <>
      <Card>
        <Facts
          facts={[
            { label: 'Purchase', value: titleOfSale(purchase) },
            { label: 'T/B', value: firstText(garment, 'businessName') || 'Tailor Business' },
            { label: 'Amount', value: formatAmount(purchase.totalAmount) },
            { label: 'Delivery', value: deliveryOf(purchase) },
            { label: 'Payment', value: stepInWords(paymentStatus) },
            { label: 'Agreement', value: purchase.id },
          ]}
        />
      </Card>
      {isGone && <Banner kind="info" message="This garment has been sold to somebody else." />}
      {!isGone && paymentStatus !== 'paid' && <Payment purchase={purchase} />}
      {!isGone && (
        <Resolution
          type="market"
          transaction={purchase}
          isOnItsWay={fulfilmentStatus === 'in_transit'}
        />
      )}
    </>
  );
}

/** Leads to the invoice, once the seller has sent it. */
function Payment({ purchase }: { purchase: BrovikMarketAgreement }) {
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

const styles = StyleSheet.create({ page: { flex: 1, gap: spacing.tiny } });
