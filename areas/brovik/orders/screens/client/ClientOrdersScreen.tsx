/*
 * Lets a client move between bargains, accepted orders and the details of either, all from what is
 * selected in the clientOrders slice. Rows write an id into that slice, and the screen looks the
 * record up and draws its detail page. Requests that are accepted but have no order yet are listed
 * with the orders, so they don't vanish between the two views. Each list passes its loader and
 * counts to RecordsStatus, which speaks for the list when there are no rows.
 */
import { type ReactNode, useEffect } from 'react';
import { View } from 'react-native';

import { textOf } from '@/base/fields';
import { inTitle } from '@/base/inWords';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { FilterChips } from '@/ui/FilterChips';
import { IconTile } from '@/ui/IconTile';
import { ListRow } from '@/ui/ListRow';
import { Pill } from '@/ui/records/Pill';
import { Segments } from '@/ui/Segments';
import { Text } from '@/ui/Text';
import { formatAmount } from '../../../records/money/formatAmount';
import type { BrovikJobRequest } from '../../../records/work/jobRequests';
import type { BrovikOrder } from '../../../records/work/orders';
import { jobRequests, sentRequestsLoader } from '../../../requests/jobRequests';
import { bargainInWords } from '../../../requests/terms';
import { openTab } from '../../../workspace/frame';
import { RecordsStatus } from '../../../workspace/screens/RecordsStatus';
import { useRoomScreens } from '../../../workspace/screens/roomScreens';
import { useSlice, useWorkspace } from '../../../workspace/screens/useWorkspace';
import { WorkspacePage } from '../../../workspace/screens/WorkspacePage';
import {
  awaitingOrder,
  bargainResolution,
  clientOrders,
  clientOrdersLoader,
  clientOrderTitle,
  deleteClientOrder,
  newestFirst,
  tailorOf,
  visitClientOrders,
} from '../../clientOrders';
import { bucketOf, type OrderBucket, stageOf } from '../../orderFacts';
import { BargainDetail } from './BargainDetail';
import { ClientOrderDetail } from './ClientOrderDetail';
import { colorOfResolution, garmentNameOf, RequestPicture } from './RequestPicture';
import { useOpenPurchase } from './useOpenPurchase';

/** The client's bargains and orders. */
export function ClientOrdersScreen() {
  const workspace = useWorkspace();
  const view = useSlice(clientOrders, (now) => now.myOrdersView);
  const bargain = useSlice(jobRequests, ({ sentRequests }) =>
    sentRequests.find(({ id }) => id === clientOrders.of(workspace).selectedBargainId),
  );
  // An id that is empty or no longer in the list finds nothing, and the screen falls back to a
  // list.
  const order = useSlice(clientOrders, (now) =>
    now.clientOrders.find(({ id }) => id === now.selectedOrderId),
  );
  // What visitClientOrders returns becomes the effect's cleanup, so it has to be a function or
  // nothing.
  useEffect(() => visitClientOrders(workspace), [workspace]);
  // A chosen bargain comes before everything else, whichever view is set. That is why code that
  // leads to an order has to clear selectedBargainId too.
  if (bargain) return <BargainDetail request={bargain} />;
  // A selected order shows in the 'accepted' view alone. Under 'bargains' the list appears, even
  // if an order id is still set.
  if (view === 'accepted' && order) return <ClientOrderDetail order={order} />;
  return view === 'bargains' ? <Bargains /> : <AcceptedOrders />;
}

interface PageProps {
  /**
   * Stands under the fixed title "My Orders", whereas title heads the section below the tabs.
   */
  note: string;
  title: string;
  /** Below the title. */
  about?: string;
  children: ReactNode;
}

/**
 * The frame that both lists share. The tabs change myOrdersView, upon which the screen swaps one
 * list for the other.
 */
function Page({ note, title, about, children }: PageProps) {
  const workspace = useWorkspace();
  const view = useSlice(clientOrders, (now) => now.myOrdersView);
  return (
    <WorkspacePage>
      <View>
        <Text variant="title">My Orders</Text>
        <Text variant="note" color="mutedText">
          {note}
        </Text>
      </View>
      <Segments
        segments={[
          { value: 'bargains', label: 'Bargain History (BH)' },
          { value: 'accepted', label: 'Accepted Orders (AO)' },
        ]}
        selected={view}
        onSelect={(myOrdersView) => clientOrders.change(workspace, { myOrdersView })}
      />
      <View>
        <Text variant="heading">{title}</Text>
        {about && (
          <Text variant="note" color="mutedText">
            {about}
          </Text>
        )}
      </View>
      {children}
    </WorkspacePage>
  );
}

function Bargains() {
  const workspace = useWorkspace();
  const sent = useSlice(jobRequests, (now) => now.sentRequests);
  // Accepted requests are left out here, since they belong to the other view. With three requests
  // sent and one accepted, RecordsStatus gets three records and a shown count of 2.
  const bargains = newestFirst(sent).filter((each) => bargainResolution(each) !== 'Accepted');
  return (
    <Page
      title="Bargain History"
      note="Your bargains and successfully accepted tailoring orders."
      about="One entry per requested job. Open it to see its resolution."
    >
      <RecordsStatus
        loader={sentRequestsLoader}
        records={sent}
        shown={bargains.length}
        empty={{
          icon: 'cube-outline',
          title: 'No bargain history yet',
          note: 'It begins when you ask a tailor for a garment.',
          children: (
            <Button
              icon="search"
              label="Find Tailor"
              onPress={() => openTab(workspace, 'findTailor')}
            />
          ),
        }}
      />
      {bargains.length > 0 && (
        <Card padded={false}>
          {bargains.map((request, index) => (
            <RequestRow
              key={request.id}
              request={request}
              separator={index > 0}
              note={roundsOf(request)}
            />
          ))}
        </Card>
      )}
    </Page>
  );
}

/**
 * A count of 0 reads "Submitted request", 1 reads "1 bargain round" and 3 reads "3 bargain
 * rounds".
 */
const roundsOf = ({ proposalVersion: count }: BrovikJobRequest): string =>
  count > 0 ? `${count} bargain round${count === 1 ? '' : 's'}` : 'Submitted request';

interface RequestRowProps {
  request: BrovikJobRequest;
  separator: boolean;
  note: string;
}

/**
 * Serves both lists, with a note that fits each. A tap sets the bargain and leaves the view alone,
 * so the way back from the detail ends in the list the client came from.
 */
function RequestRow({ request, separator, note }: RequestRowProps) {
  const workspace = useWorkspace();
  const resolution = bargainResolution(request);
  // Can be an empty string, in which case the row has no such line.
  const bargain = bargainInWords(request, 'client');
  return (
    <ListRow
      inset
      chevron
      separator={separator}
      title={garmentNameOf(request)}
      note={tailorOf(request)}
      leading={<RequestPicture request={request} size={48} />}
      trailing={<Pill label={resolution} color={colorOfResolution[resolution]} />}
      onPress={() => clientOrders.change(workspace, { selectedBargainId: request.id })}
    >
      <Text variant="caption" color="mutedText">
        {note}
      </Text>
      {bargain !== '' && <Text variant="caption">{bargain}</Text>}
    </ListRow>
  );
}

/**
 * The values other than 'all' are compared with what bucketOf returns. The labels get their counts
 * when the chips are drawn.
 */
const buckets: { value: 'all' | OrderBucket; label: string }[] = [
  { value: 'all', label: 'All' },
  { value: 'pending', label: 'Pending' },
  { value: 'in_progress', label: 'In Progress' },
  { value: 'ready', label: 'Ready' },
  { value: 'delivered', label: 'Delivered' },
];

function AcceptedOrders() {
  const workspace = useWorkspace();
  const { clientOrders: orders, orderBucketFilter } = useSlice(clientOrders, (now) => now);
  // Accepted requests still without an order, worked out from the sent requests and the orders at
  // hand. They are drawn above the orders.
  const awaiting = awaitingOrder(
    useSlice(jobRequests, (now) => now.sentRequests),
    orders,
  );
  // Orders are sorted into buckets by their stage, and 'all' takes every order, whatever its
  // stage.
  const inBucket = (bucket: 'all' | OrderBucket) =>
    orders.filter((order) => bucket === 'all' || bucketOf(stageOf(order)) === bucket);
  // A request without an order has no stage, so it counts as pending. With 2 of these, 3 pending
  // orders and 1 that is ready, the chips read All (6), Pending (5) and Ready (1).
  const awaitingIn = (bucket: 'all' | OrderBucket) =>
    bucket === 'all' || bucket === 'pending' ? awaiting : [];
  // The rows come from the same two functions as the counts on the chips, so the chosen chip's
  // number matches the rows below it.
  const [shown, shownAwaiting] = [inBucket(orderBucketFilter), awaitingIn(orderBucketFilter)];
  return (
    <Page title="Accepted Orders" note="Track your accepted tailoring orders.">
      <FilterChips
        filters={buckets.map(({ value, label }) => ({
          value,
          label: `${label} (${inBucket(value).length + awaitingIn(value).length})`,
        }))}
        chosen={orderBucketFilter}
        onChoose={(bucket) => clientOrders.change(workspace, { orderBucketFilter: bucket })}
      />
      <RecordsStatus
        loader={clientOrdersLoader}
        records={orders}
        shown={shown.length + shownAwaiting.length}
        empty={{
          icon: 'cube-outline',
          title: 'No orders yet',
          note: 'Accepted tailoring orders will appear here.',
        }}
      />
      {(shown.length > 0 || shownAwaiting.length > 0) && (
        <Card padded={false}>
          {shownAwaiting.map((request, index) => (
            <RequestRow
              key={request.id}
              request={request}
              separator={index > 0}
              note="Accepted · order preparation"
            />
          ))}
          {shown.map((order, index) => (
            <OrderRow key={order.id} order={order} separator={index + shownAwaiting.length > 0} />
          ))}
        </Card>
      )}
    </Page>
  );
}

/**
 * A tap opens the purchase in the market if there is one, and the order's detail otherwise. A long
 * press hands the order to deleteClientOrder.
 */
function OrderRow({ order, separator }: { order: BrovikOrder; separator: boolean }) {
  const workspace = useWorkspace();
  const openPurchase = useOpenPurchase(order);
  // Setting the id is enough, because these rows appear while the view is not 'bargains', and the
  // screen then finds the order by it.
  const openDetail = () => clientOrders.change(workspace, { selectedOrderId: textOf(order.id) });
  // Each room may add one mark to a row. The empty array makes flatMap drop the rooms that have
  // none.
  const marks = useRoomScreens().flatMap(({ clientOrderMark }) => clientOrderMark ?? []);
  return (
    <ListRow
      inset
      chevron
      separator={separator}
      title={clientOrderTitle(order)}
      note={tailorOf(order)}
      leading={<IconTile icon="shirt-outline" tint="slate" size={48} />}
      trailing={<Text variant="label">{formatAmount(order.totalAmount)}</Text>}
      onPress={openPurchase ?? openDetail}
      onLongPress={() => deleteClientOrder(workspace, order)}
    >
      <Text variant="caption" color="mutedText">
        {inTitle(stageOf(order))}
      </Text>
      {marks.map((Mark, index) => (
        <Mark key={index} order={order} />
      ))}
    </ListRow>
  );
}
