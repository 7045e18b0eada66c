/*
 * Shows a seller the market purchase requests that came in, once as a tappable count and once as a
 * list. Both views take their requests from the same filtered slice of `jobRequests`, so they
 * agree on what counts as a market purchase. The count opens the deals by setting `showsDeals` on
 * the market slice. A row of the list leaves the market instead and opens its request among the
 * incoming business orders.
 */
import { StyleSheet } from 'react-native';

import { inWords } from '@/base/inWords';
import { Card } from '@/ui/Card';
import { ListRow } from '@/ui/ListRow';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { radii, spacing, useColors } from '@/ui/theme';
import { orders } from '../../../../orders/orders';
import type { BrovikJobRequest } from '../../../../records/work/jobRequests';
import { clientNameOf } from '../../../../requests/businessTerms';
import { incomingRequestsLoader, jobRequests } from '../../../../requests/jobRequests';
import { bargainInWords, isMarketPurchase, turnOf } from '../../../../requests/terms';
import { frame } from '../../../../workspace/frame';
import { Section } from '../../../../workspace/screens/Section';
import { useCount } from '../../../../workspace/screens/useIsKnown';
import { useSlice, useWorkspace } from '../../../../workspace/screens/useWorkspace';
import type { Workspace } from '../../../../workspace/workspace.types';
import { market } from '../../../listings/market';

/**
 * The selector hands over the stored array and the filter runs after it, so the result is a new
 * array on every render. Don't use it as a dependency that has to stay the same.
 */
const useMarketRequests = () =>
  useSlice(jobRequests, (now) => now.jobRequests).filter(isMarketPurchase);

/** Leads to them. */
export function BuyerInterestCount() {
  const workspace = useWorkspace();
  const colors = useColors();
  const requests = useMarketRequests();
  const count = useCount(incomingRequestsLoader, requests);
  // A subset of the requests: those where the next move is the seller's. With five requests, two
  // of them at the turn of 'tailor', the caption reads "2 waiting for you"; at zero it disappears.
  const waiting = requests.filter((request) => turnOf(request) === 'tailor').length;
  return (
    <Touchable
      disabled={!requests.length}
      onPress={() => market.change(workspace, { showsDeals: true })}
      style={[styles.count, { backgroundColor: colors.surface }]}
    >
      <Text variant="strong">{count}</Text>
      <Text variant="caption" color="mutedText">
        BUYER INTEREST
      </Text>
      {waiting > 0 && <Text variant="caption">{waiting} waiting for you</Text>}
    </Touchable>
  );
}

/** Bargains go on in the Orders tab. */
function openBuyerInterest(workspace: Workspace, { id }: BrovikJobRequest): void {
  // The sub-tab is set before the frame switches tabs, so the incoming list is already chosen when
  // the tab comes up. The request to open goes in the same change as the tab.
  orders.change(workspace, { businessOrdersSubTab: 'incoming' });
  frame.change(workspace, { activeTab: 'businessOrders', requestDetail: id });
}

/** "tailor proposed" */
function stateOf({ workflowStage, negotiationStatus, status }: BrovikJobRequest): string {
  // A closed stage outranks the negotiation: a cancelled request whose last status was "tailor
  // proposed" still reads "cancelled". Otherwise the negotiation status is shown, and the plain
  // status steps in where that is missing or empty.
  if (workflowStage === 'rejected') return 'declined';
  return inWords(workflowStage === 'cancelled' ? workflowStage : negotiationStatus || status);
}

/** Who asks for the seller's garments. */
export function BuyerInterest() {
  const workspace = useWorkspace();
  const requests = useMarketRequests();
  // Without requests the whole section goes, title included. With 25 of them the list stops at the
  // first 20, while the waiting figure above still covers all 25.
  if (!requests.length) return null;
  return (
    <Section
      title="Buyer Interest"
      note="Open buyer requests. Bargainable listings use the governed negotiation engine; fixed-price requests bypass garment-price bargaining."
    >
      <Card padded={false}>
        {requests.slice(0, 20).map((request, index) => (
          <ListRow
            key={request.id}
            inset
            chevron
            separator={index > 0}
            title={request.marketListingSnapshot?.title || request.garmentType || 'Market Garment'}
            note={`${clientNameOf(request)} · ${stateOf(request)}`}
            onPress={() => openBuyerInterest(workspace, request)}
          >
            <Text variant="caption" color="softText">
              {bargainInWords(request, 'tailor')}
            </Text>
          </ListRow>
        ))}
      </Card>
    </Section>
  );
}

const styles = StyleSheet.create({
  count: {
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: spacing.medium,
    paddingVertical: spacing.small,
    borderRadius: radii.medium,
  },
});
