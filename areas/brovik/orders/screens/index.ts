/*
 * Registers the order screens in one RoomScreens record: pages for the business and for the
 * individual, the detail page, and the sections that make up an order's page. Each section names
 * its place, and some add an isShown test that comes from the same module as the component it
 * guards. No order data passes through here; the record just ties names to components.
 */
import type { RoomScreens } from '../../workspace/screens/roomScreens';
import { BusinessOrdersScreen } from './BusinessOrdersScreen';
import { ClientOrdersScreen } from './client/ClientOrdersScreen';
import { EditOrder } from './detail/EditOrder';
import { OrderDetailScreen } from './detail/OrderDetailScreen';
import {
  AcceptedStyles,
  Financials,
  hasReferences,
  hasStyles,
  isOfAccount,
  MessageClient,
  OrderDetails,
  References,
  UnsentOrder,
} from './detail/OrderFacts';
import {
  AuditTrail,
  hasAssignments,
  hasTimeline,
  OrderActions,
  ProductionNotes,
  StaffHistory,
  UpdateStatus,
} from './detail/OrderWork';
import { WishDetails } from './detail/WishDetails';

/**
 * Several sections can share a place, as the two under 'edit' do, so a place isn't a unique key.
 */
export const ordersScreens: RoomScreens = {
  business: { businessOrders: BusinessOrdersScreen },
  individual: { myOrders: ClientOrdersScreen },
  details: { orderDetail: OrderDetailScreen },
  orderSections: [
    { place: 'edit', Section: UnsentOrder },
    { place: 'edit', Section: EditOrder },
    { place: 'details', Section: OrderDetails },
    { place: 'details', isShown: isOfAccount, Section: MessageClient },
    { place: 'references', Section: WishDetails },
    { place: 'references', isShown: hasReferences, Section: References },
    { place: 'references', isShown: hasStyles, Section: AcceptedStyles },
    { place: 'financials', Section: Financials },
    { place: 'status', Section: UpdateStatus },
    { place: 'staff', isShown: hasAssignments, Section: StaffHistory },
    { place: 'notes', Section: ProductionNotes },
    { place: 'trail', isShown: hasTimeline, Section: AuditTrail },
    { place: 'actions', Section: OrderActions },
  ],
};
