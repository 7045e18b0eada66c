/*
 * Builds the page of the open order out of sections that the rooms of the workspace contribute.
 * The open order comes from the frame's orderDetail entry, and going back clears that entry and
 * returns to the dashboard tab. Sections are filtered by their own test and by whether the order
 * is a market purchase, then put in the shared order of places. The screen itself knows no section
 * by name, so new content is added in a room.
 */
import { DoublePressShield } from '@/ui/DoublePressShield';
import { RecordHeader } from '@/ui/records/RecordHeader';
import { Screen } from '@/ui/Screen';
import { isMarketPurchase } from '../../../requests/terms';
import { frame } from '../../../workspace/frame';
import { RecordsStatus } from '../../../workspace/screens/RecordsStatus';
import {
  type OrderSection,
  orderPlaces,
  useRoomScreens,
} from '../../../workspace/screens/roomScreens';
import { useOpenRecord } from '../../../workspace/screens/useOpenRecord';
import { useWorkspace } from '../../../workspace/screens/useWorkspace';
import { labelOfStatus, stageOf } from '../../orderFacts';
import { openedOrder, orderOf } from '../../orders';
import { colorOfStatus } from '../statusColors';

/** A garment of the market is made already. The market shows how it gets to its buyer. */
const placesOfSales: readonly OrderSection['place'][] = [
  'details',
  'financials',
  'funds',
  'sale',
  'trail',
];

/** One order of the business, with everything that can be done with it. */
export function OrderDetailScreen() {
  const workspace = useWorkspace();
  const rooms = useRoomScreens();
  const order = useOpenRecord('orderDetail', orderOf);
  // With no order to show, nothing is drawn. The hooks stand above this line so that their order
  // stays the same between renders.
  if (!order) return null;
  // A room without orderSections counts as an empty list, and a section without isShown passes the
  // first filter. The sort is stable, so two sections with the same place keep the order of their
  // rooms. flatMap and filter make new arrays, so sorting in place leaves the rooms' own lists
  // alone.
  const sections = rooms
    .flatMap(({ orderSections = [] }) => orderSections)
    .filter(({ isShown }) => !isShown || isShown(order))
    .filter(({ place }) => !isMarketPurchase(order) || placesOfSales.includes(place))
    .sort((one, other) => orderPlaces.indexOf(one.place) - orderPlaces.indexOf(other.place));
  // The key makes React build the screen anew when another order opens, so local state inside the
  // sections, such as an open preview, doesn't carry over. In the section keys, the index keeps
  // two sections of one place apart.
  return (
    <Screen
      key={order.id}
      aboveTabs
      header={
        <RecordHeader
          title={order.serialNo || 'Order'}
          note={order.clientName || 'Client'}
          state={labelOfStatus(stageOf(order)).toUpperCase()}
          stateColor={colorOfStatus(stageOf(order))}
          onBack={() => frame.change(workspace, { orderDetail: null, activeTab: 'dashboard' })}
        />
      }
    >
      {sections.map(({ place, Section }, index) => (
        <Section key={`${place}-${index}`} order={order} />
      ))}
      {order.isShort && (
        <RecordsStatus
          loader={openedOrder}
          records={[]}
          empty={{ icon: 'time-outline', title: 'No history yet' }}
        />
      )}
      {/* The next step's button takes the place of the last one's. */}
      <DoublePressShield page={`${order.status} ${order.handoverStatus}`} />
    </Screen>
  );
}
