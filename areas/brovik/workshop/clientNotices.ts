/*
 * Decides which notices belong on the client's side, whether they still hold, and where they lead.
 * The target of a notice's type answers the first and the last. isOutdated compares the notice
 * with the loaded record that its sourceId names, in a list chosen by type.
 */
import { clientCenter, clientCenterLoader, isPayable } from '../money/clientCenter';
import { clientOrders, clientOrdersLoader, requestIdOf } from '../orders/clientOrders';
import { isReadyToLeave, waitsForReceipt } from '../orders/orderFacts';
import type { BrovikNotice } from '../records/people/notices';
import { jobRequests, sentRequestsLoader } from '../requests/jobRequests';
import { termsOf } from '../requests/terms';
import type { Loader } from '../workspace/jobs';
import { targetOf } from '../workspace/noticeTargets';
import { openTarget } from '../workspace/pendingTargets';
import type { Workspace } from '../workspace/workspace.types';

/** People find these on their client's side, also if they have a business. */
export const isForClients = ({ type }: Pick<BrovikNotice, 'type'>): boolean =>
  targetOf(type)[0].startsWith('individual_');

/**
 * Whether things have gone on since: the terms are answered, the invoice is paid, the order is there. Or what
 * the notice is about has been deleted.
 */
export function isOutdated(workspace: Workspace, { type, sourceId: id }: BrovikNotice): boolean {
  // A record that is found decides by isAsNoticed. A missing one counts as deleted only once its
  // list has loaded, so a notice isn't outdated just because loading is slow. Without a test of
  // its own, only deletion outdates the notice.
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
      // The id is that of the request. Once an order carries it, the acceptance has led to
      // something and the notice is done, whether or not the request is still listed.
      return (
        orders.some((order) => requestIdOf(order) === id) ||
        hasChanged(sentRequestsLoader, sentRequests)
      );
    case 'brovik_job_request_declined':
      return hasChanged(sentRequestsLoader, sentRequests);
    case 'order_ready':
      // A ready order that has moved on outdates this, while the types below hold for as long as
      // the client still has to confirm receipt.
      return hasChanged(clientOrdersLoader, orders, isReadyToLeave);
    case 'order_dispatched':
    case 'order_handed_over':
    case 'pickup_scheduled':
    case 'delivery_requested':
    case 'ready_for_pickup':
    case 'out_for_delivery':
      return hasChanged(clientOrdersLoader, orders, waitsForReceipt);
    // Types without a rule stay current.
    default:
      return false;
  }
}

/** Leads where the push of the same event leads. */
export const openNoticed = (workspace: Workspace, { type, sourceId }: BrovikNotice): void =>
  openTarget(workspace, targetOf(type)[0], sourceId);
