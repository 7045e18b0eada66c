import { StyleSheet, View } from 'react-native';

import { Icon } from '@/ui/Icon';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import type { BrovikMarketAgreement } from '../../../../records/showcase/market';
import { Section } from '../../../../workspace/screens/Section';
import { useSlice, useWorkspace } from '../../../../workspace/screens/useWorkspace';
import { market } from '../../../listings/market';
import { openPurchase, stepInWords } from '../../../purchases/agreements';
import { deliveryOf, SaleSummary } from './SaleParts';

/** What the person has bought. */
export function MarketPurchases() {
  const { me } = useWorkspace();
  const agreements = useSlice(market, (now) => now.marketAgreements);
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

function MarketPurchaseCard({ purchase }: { purchase: BrovikMarketAgreement }) {
  const workspace = useWorkspace();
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
