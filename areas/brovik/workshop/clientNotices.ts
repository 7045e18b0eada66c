import { clientCenter, clientCenterLoader, isPayable } from '../money/clientCenter';
import { clientOrders, clientOrdersLoader, requestIdOf } from '../orders/clientOrders';
import { isReadyToLeave } from '../orders/orderFacts';
import type { BrovikNotice } from '../records/people/notices';
import { jobRequests, sentRequestsLoader } from '../requests/jobRequests';
import { termsOf } from '../requests/terms';
import { openTab } from '../workspace/frame';
import type { Loader } from '../workspace/jobs';
import { showTarget } from '../workspace/pendingTargets';
import type { BrovikTabKey } from '../workspace/tabs';
import type { Workspace } from '../workspace/workspace.types';

/** What tailors tell their clients, and where it leads: to the order, request or case that it names, or to a tab. */
const places: Readonly<Record<string, 'order' | 'request' | 'case' | BrovikTabKey>> = {
  order_ready: 'order',
  order_cancelled: 'order',
  order_reopened: 'order',
  pickup_scheduled: 'order',
  delivery_requested: 'order',
  ready_for_pickup: 'order',
  out_for_delivery: 'order',
  brovik_job_terms_proposed: 'request',
  brovik_market_terms_proposed: 'request',
  brovik_job_request_accepted: 'request',
  brovik_job_request_declined: 'request',
  brovik_proforma_invoice: 'clientInvoices',
  brovik_business_card: 'findTailor',
  brovik_handshake_accepted: 'findTailor',
  brovik_handshake_declined: 'findTailor',
  brovik_case_opened: 'case',
  brovik_case_message: 'case',
  brovik_return_inspected: 'case',
};

/** People find these on their client's side, also if they have a business. */
export const isForClients = ({ type }: Pick<BrovikNotice, 'type'>): boolean =>
  Object.hasOwn(places, type);

/**
 * Whether things have gone on since: the terms are answered, the invoice is paid, the order is there. Or what
 * the notice is about has been deleted.
 */
export function isOutdated(workspace: Workspace, { type, sourceId: id }: BrovikNotice): boolean {
  function hasChanged<Item extends { id: string }>(
    list: Loader,
    items: readonly Item[],
    isAsNoticed: (item: Item) => boolean = () => true,
  ): boolean {
    const item = items.find((each) => each.id === id);
    return item ? !isAsNoticed(item) : list.hasLoaded(workspace);
  }
  const { clientOrders: orders } = clientOrders.of(workspace);
  const { sentRequests } = jobRequests.of(workspace);
  switch (type) {
    case 'brovik_proforma_invoice':
      return hasChanged(clientCenterLoader, clientCenter.of(workspace).clientProformas, isPayable);
    case 'brovik_job_terms_proposed':
    case 'brovik_market_terms_proposed':
      return hasChanged(
        sentRequestsLoader,
        sentRequests,
        (request) => termsOf(request).negotiation === 'proposed',
      );
    case 'brovik_job_request_accepted':
      return (
        orders.some((order) => requestIdOf(order) === id) ||
        hasChanged(sentRequestsLoader, sentRequests)
      );
    case 'brovik_job_request_declined':
      return hasChanged(sentRequestsLoader, sentRequests);
    case 'order_ready':
      return hasChanged(clientOrdersLoader, orders, isReadyToLeave);
    default:
      return false;
  }
}

export function openNoticed(workspace: Workspace, { type, sourceId: id }: BrovikNotice): void {
  const place = places[type];
  if (place === 'case') return showTarget(workspace, 'brovik_dispute_case', id);
  if (place === 'order') {
    const opened = {
      selectedOrderId: id,
      selectedBargainId: '',
      myOrdersView: 'accepted',
    } as const;
    clientOrders.change(workspace, opened);
  }
  if (place === 'request') clientOrders.change(workspace, { selectedBargainId: id });
  openTab(
    workspace,
    place === 'order' || place === 'request' ? 'myOrders' : (place ?? 'dashboard'),
  );
}
