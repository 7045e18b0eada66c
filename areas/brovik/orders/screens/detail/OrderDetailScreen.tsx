import { RecordHeader } from '@/ui/records/RecordHeader';
import { Screen } from '@/ui/Screen';
import { frame } from '../../../workspace/frame';
import { orderPlaces, useRoomScreens } from '../../../workspace/screens/roomScreens';
import { useSlice, useWorkspace } from '../../../workspace/screens/useWorkspace';
import { labelOfStatus } from '../../orderFacts';
import { colorOfStatus } from '../statusColors';

/** One order of the business, with everything that can be done with it. */
export function OrderDetailScreen() {
  const workspace = useWorkspace();
  const rooms = useRoomScreens();
  const order = useSlice(frame, (now) => now.orderDetail);
  if (!order) return null;
  const sections = rooms
    .flatMap(({ orderSections = [] }) => orderSections)
    .filter(({ isShown }) => !isShown || isShown(order))
    .sort((one, other) => orderPlaces.indexOf(one.place) - orderPlaces.indexOf(other.place));
  return (
    <Screen
      aboveTabs
      header={
        <RecordHeader
          title={order.serialNo || 'Order'}
          note={order.clientName || 'Client'}
          state={labelOfStatus(order.status)}
          stateColor={colorOfStatus(order.status)}
          onBack={() => frame.change(workspace, { orderDetail: null, activeTab: 'dashboard' })}
        />
      }
    >
      {sections.map(({ place, Section }, index) => (
        <Section key={`${place}-${index}`} order={order} />
      ))}
    </Screen>
  );
}
