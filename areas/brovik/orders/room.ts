/*
 * Bundles the state, loaders, client records and notice targets of orders into one object that the
 * workspace can take in. Each target changes a slice or opens a record, and the screens follow
 * from that state.
 */
import { openOnceListed } from '../workspace/pendingTargets';
import type { WorkspaceRoom } from '../workspace/workspace.types';
import { jobAcceptance } from './acceptRequest';
import { openJob } from './beginJob';
import {
  clientOrders,
  clientOrdersLoader,
  openNoticedOrder,
  openWantedOrder,
} from './clientOrders';
import { clientRecords } from './clientRecords';
import { scheduleEditor } from './editOrder';
import { jobForm } from './jobForm';
import { noteDrafts } from './notes';
import {
  openedOrder,
  orderChanges,
  orderOf,
  ordersLoader,
  ordersReturn,
  orders as ordersSlice,
} from './orders';
import { proformas, proformasLoader } from './proformas';

export const orders: WorkspaceRoom = {
  slices: [ordersSlice, jobForm, scheduleEditor, noteDrafts, proformas, clientOrders],
  jobs: [
    ordersLoader,
    openedOrder,
    ordersReturn,
    proformasLoader,
    clientOrdersLoader,
    openWantedOrder,
  ],
  unsent: [orderChanges],
  clientRecords,
  acceptances: { job: jobAcceptance },
  targets: {
    business_incoming_orders: (workspace) =>
      ordersSlice.change(workspace, { businessOrdersSubTab: 'incoming' }),
    // A lookup is handed over instead of an order, because the order may not be in the list yet
    // when its notice is opened.
    business_order: (workspace, id) =>
      openOnceListed(
        workspace,
        () => orderOf(workspace, id),
        (order) => openJob(workspace, order),
      ),
    individual_client_order: openNoticedOrder,
    individual_client_requests: openNoticedOrder,
    // The chosen bargain is cleared as well, since ClientOrdersScreen would show it in place of
    // the list.
    sent_requests: (workspace) =>
      clientOrders.change(workspace, { myOrdersView: 'bargains', selectedBargainId: '' }),
  },
};
