/*
 * Shows a client one order: a summary with the money, a button to message the business, and then
 * either a way to the market or the full details. The details are made up of the pickup place,
 * sections that other rooms contribute, the client's wishes and the style references. Navigation
 * happens through the clientOrders slice: the back link clears the selected order, and the summary
 * can swap it for the bargain it came from.
 */
import { StyleSheet, View } from 'react-native';

import { inTitle } from '@/base/inWords';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { Facts } from '@/ui/records/Facts';
import { Text } from '@/ui/Text';
import { BusinessPlace } from '../../../clients/screens/BusinessPlace';
import { MessageButton } from '../../../clients/screens/MessageButton';
import { formatAmount } from '../../../records/money/formatAmount';
import { formatDayMonthYear } from '../../../records/work/orderDates';
import type { BrovikOrder } from '../../../records/work/orders';
import { jobRequests } from '../../../requests/jobRequests';
import { StyleMedia } from '../../../requests/screens/StyleMedia';
import { useRoomScreens } from '../../../workspace/screens/roomScreens';
import { useSlice, useWorkspace } from '../../../workspace/screens/useWorkspace';
import { WorkspacePage } from '../../../workspace/screens/WorkspacePage';
import { clientOrders, clientOrderTitle, requestIdOf, tailorOf } from '../../clientOrders';
import { isToBeFetched, stageOf, styleReferencesOf } from '../../orderFacts';
import { hasReferences, References } from '../detail/OrderFacts';
import { WishDetails } from '../detail/WishDetails';
import { refundFacts } from '../refundFacts';
import { BackLink } from './BackLink';
import { useOpenPurchase } from './useOpenPurchase';

/** The client's view of an order. Other rooms add what can be done with it. */
export function ClientOrderDetail({ order }: { order: BrovikOrder }) {
  const workspace = useWorkspace();
  // If this gives a function, the order is followed in the market, and the button replaces all the
  // detail sections below. The summary and the message button are there in both cases.
  const openPurchase = useOpenPurchase(order);
  // A room without sections for client orders adds nothing, thanks to the empty default. The
  // sections keep the order of the rooms, and since they have no ids, their index serves as the
  // key.
  const sections = useRoomScreens().flatMap(({ clientOrderSections = [] }) => clientOrderSections);
  return (
    <WorkspacePage>
      <BackLink
        label="My Orders"
        onPress={() =>
          clientOrders.change(workspace, { selectedOrderId: '', myOrdersView: 'accepted' })
        }
      />
      <Summary order={order} />
      <MessageButton partner={{ uid: order.businessUid, name: tailorOf(order) }} />
      {openPurchase ? (
        <Button label="Open in Market" onPress={openPurchase} />
      ) : (
        <>
          {isToBeFetched(order) && (
            <BusinessPlace title="PICK IT UP AT" uid={order.businessUid} name={tailorOf(order)} />
          )}
          {sections.map((Section, index) => (
            <Section key={index} order={order} />
          ))}
          <WishDetails order={order} />
          {hasReferences(order) && <References order={order} />}
          <StyleMedia references={styleReferencesOf(order)} />
        </>
      )}
    </WorkspacePage>
  );
}

/**
 * The facts use fallbacks where a field is empty: the id for a missing serial number, "Not set"
 * for a due date that formats to nothing, and "unpaid" for a missing payment status. Refund facts
 * follow the paid amount, so they stand right above the balance.
 */
function Summary({ order }: { order: BrovikOrder }) {
  const workspace = useWorkspace();
  const requestId = requestIdOf(order);
  // The link to the bargain depends on the request being among the sent ones, because
  // ClientOrdersScreen looks it up there. Without this check, a tap could clear the order and end
  // on the list instead of a bargain. The selector returns a plain boolean, as nothing else of the
  // request is needed here.
  const hasRequest = useSlice(jobRequests, (now) =>
    now.sentRequests.some(({ id }) => id === requestId),
  );
  return (
    <Card>
      <View>
        <Text variant="heading">{clientOrderTitle(order)}</Text>
        <Text variant="note" color="mutedText">
          {tailorOf(order)}
        </Text>
      </View>
      {hasRequest && (
        <Button
          compact
          kind="link"
          trailingIcon="chevron-forward"
          label="View Bargain History"
          style={styles.link}
          onPress={() =>
            clientOrders.change(workspace, { selectedOrderId: '', selectedBargainId: requestId })
          }
        />
      )}
      <Facts
        facts={[
          { label: 'Order Number', value: order.serialNo || order.id },
          { label: 'Status', value: inTitle(stageOf(order)) },
          { label: 'Due Date', value: formatDayMonthYear(order.dueDate) || 'Not set' },
          { label: 'Payment', value: inTitle(order.paymentStatus || 'unpaid') },
          { label: 'Total', value: formatAmount(order.totalAmount) },
          { label: 'Paid', value: formatAmount(order.paidAmount) },
          ...refundFacts(order),
        ]}
        total={{ label: 'Balance', value: formatAmount(order.balance) }}
      />
    </Card>
  );
}

/**
 * Without side padding the link lines up with the text above it.
 */
const styles = StyleSheet.create({ link: { alignSelf: 'flex-start', paddingHorizontal: 0 } });
