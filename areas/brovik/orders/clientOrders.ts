import { numberOf, timeOf } from '@/base/fields';
import type { BrovikJobRequest, BrovikProposal } from '../records/work/jobRequests';
import { type BrovikOrder, deleteBrovikOrder, listOrdersForClient } from '../records/work/orders';
import { listBrovikRelayAttachmentsForOrder } from '../records/work/relayAttachments';
import { jobRequests, sentRequestsLoader } from '../requests/jobRequests';
import { attempt } from '../requests/moves';
import { isMarketPurchase } from '../requests/terms';
import { workspaceAlert } from '../workspace/alerts';
import { isClient, openTab } from '../workspace/frame';
import { loader } from '../workspace/jobs';
import { slice } from '../workspace/slices';
import { receivePictures } from '../workspace/telling/receivedPictures';
import type { Workspace, WorkspaceJob } from '../workspace/workspace.types';
import type { OrderBucket } from './orderFacts';

interface ClientOrders {
  clientOrders: BrovikOrder[];
  myOrdersView: 'bargains' | 'accepted';
  orderBucketFilter: 'all' | OrderBucket;
  /** The request whose bargain is open, which comes before an order. */
  selectedBargainId: string;
  selectedOrderId: string;
  /** An order, or the request that it came of, from a notice. Until both lists are there. */
  wantedId: string;
  /** Rises whenever My Orders opens, which loads them again. */
  visits: number;
}

/** What tailors make for the person. */
export const clientOrders = slice<ClientOrders>(
  'clientOrders',
  () => ({
    clientOrders: [],
    myOrdersView: 'bargains',
    orderBucketFilter: 'all',
    selectedBargainId: '',
    selectedOrderId: '',
    wantedId: '',
    visits: 0,
  }),
  ['clientOrders'],
);

export const clientOrdersLoader = loader({
  what: 'client orders',
  inputs: (workspace) => isClient(workspace) && [clientOrders.of(workspace).visits],
  load: ({ me }) => listOrdersForClient(me),
  take(workspace, loaded) {
    clientOrders.change(workspace, { clientOrders: loaded });
    void receivePictures(workspace, loaded, listBrovikRelayAttachmentsForOrder);
  },
  failure: 'Your orders could not be loaded.',
  watch: ({ me }) => ({ brovik_orders: `client_uid=eq.${me}` }),
  // Tailors often write an order several times in a row.
  gather: 500,
});

export const visitClientOrders = (workspace: Workspace): void =>
  clientOrders.change(workspace, ({ visits }) => ({ visits: visits + 1 }));

/** A notice of new terms leads to their bargain, one of an order to the order. */
export function openNoticedOrder(workspace: Workspace, wantedId: string): void {
  if (!wantedId) return;
  openTab(workspace, 'myOrders');
  clientOrders.change(workspace, { wantedId });
}

const findWanted = ({ wantedId: id, clientOrders: orders }: ClientOrders) =>
  orders.find((each) => each.id === id || requestIdOf(each) === id);

/** Opens an order that the phone has kept at once. Otherwise what isn't in the loaded lists won't come. */
export const openWantedOrder: WorkspaceJob = {
  inputs(workspace) {
    const now = clientOrders.of(workspace);
    const { wantedId } = now;
    const haveLoaded = [clientOrdersLoader, sentRequestsLoader].every((list) =>
      list.hasLoaded(workspace),
    );
    return wantedId !== '' && (haveLoaded || findWanted(now) !== undefined) && [wantedId];
  },
  start(workspace) {
    const { wantedId: id } = clientOrders.of(workspace);
    const order = findWanted(clientOrders.of(workspace));
    const request = jobRequests.of(workspace).sentRequests.find((each) => each.id === id);
    clientOrders.change(workspace, {
      wantedId: '',
      ...(order
        ? { myOrdersView: 'accepted', selectedBargainId: '', selectedOrderId: order.id }
        : request && { selectedBargainId: id }),
    });
  },
};

export const requestIdOf = (order: BrovikOrder): string =>
  order.jobRequestId ?? order.serviceRequestId ?? '';

/** "Tailoring Order" stands in records without a title. */
export const clientOrderTitle = ({ title, garmentType }: BrovikOrder): string =>
  (title !== 'Tailoring Order' && title) || garmentType || 'Tailoring Order';

export const tailorOf = ({ businessName }: BrovikOrder | BrovikJobRequest): string =>
  businessName || 'Tailoring Business';

export type Resolution = 'Accepted' | 'Declined' | 'In Bargain';

/** How the bargain for a request has ended, if it has. */
export function bargainResolution(request: BrovikJobRequest): Resolution {
  const negotiation = String(request.negotiationStatus ?? '').toLowerCase();
  const stage = (request.workflowStage || request.status).toLowerCase();
  const isDeclined =
    ['rejected', 'declined', 'cancelled'].includes(stage) ||
    ['rejected', 'declined'].includes(negotiation);
  if (isDeclined) return 'Declined';
  const isAccepted =
    negotiation === 'tailor_accepted' || ['accepted', 'order_open'].includes(stage);
  return isAccepted ? 'Accepted' : 'In Bargain';
}

const changedAt = ({ updatedAt, createdAt }: BrovikJobRequest): number =>
  timeOf(updatedAt) || timeOf(createdAt) || 0;

export const newestFirst = (requests: readonly BrovikJobRequest[]): BrovikJobRequest[] =>
  [...requests].sort((one, other) => changedAt(other) - changedAt(one));

/** Accepted requests whose order the business still prepares. Purchases show in the market. */
export const awaitingOrder = (
  requests: readonly BrovikJobRequest[],
  orders: readonly BrovikOrder[],
): BrovikJobRequest[] => {
  const ordered = new Set(orders.map(requestIdOf));
  return newestFirst(requests).filter(
    (request) =>
      bargainResolution(request) === 'Accepted' &&
      !isMarketPurchase(request) &&
      !ordered.has(request.id),
  );
};

export interface BargainRound {
  version: number;
  isClients: boolean;
  negotiationStatus: string;
  labourAmount: number;
  fabricCost: number;
  totalAmount: number;
  /** In milliseconds; 0 if unknown. */
  createdAt: number;
  /** Made of the request itself, as older ones have no history. */
  legacyLatestOnly: boolean;
}

const roundOf = (proposal: BrovikProposal): BargainRound => ({
  version: proposal.version,
  isClients: proposal.proposalBy?.toLowerCase() === 'client',
  negotiationStatus: proposal.isDeclined ? 'declined' : (proposal.negotiationStatus ?? ''),
  labourAmount: proposal.labourAmount,
  fabricCost: proposal.fabricCost,
  totalAmount: proposal.totalAmount,
  createdAt: timeOf(proposal.createdAt) || 0,
  legacyLatestOnly: false,
});

/** The proposals of both sides, in their order. */
export function listBargainRounds(request: BrovikJobRequest): BargainRound[] {
  const { proposalHistory, proposalVersion: version, proposalSentAt, updatedAt } = request;
  if (proposalHistory.length) {
    return proposalHistory.map(roundOf).sort((one, other) => one.version - other.version);
  }
  if (version <= 0) return [];
  const latest = {
    ...request,
    version,
    labourAmount: numberOf(request.labourAmount),
    fabricCost: numberOf(request.fabricCost),
    totalAmount: numberOf(request.totalAmount),
    isDeclined: false,
    createdAt: proposalSentAt ?? updatedAt,
  };
  return [{ ...roundOf(latest), legacyLatestOnly: true }];
}

/** The business keeps it. The server refuses while something paid waits to be received. */
export function deleteClientOrder(workspace: Workspace, order: BrovikOrder): void {
  const { id } = order;
  const failure: [string, string] = ['Delete Failed', 'Unable to delete this order.'];
  const remove = () =>
    attempt(workspace, failure, async () => {
      await deleteBrovikOrder(id);
      // Its request goes with it, and would seem to wait for an order.
      jobRequests.change(workspace, (now) => ({
        sentRequests: now.sentRequests.filter((request) => request.id !== requestIdOf(order)),
      }));
      clientOrders.change(workspace, (now) => ({
        clientOrders: now.clientOrders.filter((each) => each.id !== id),
        selectedOrderId: now.selectedOrderId === id ? '' : now.selectedOrderId,
      }));
      workspaceAlert(workspace, 'success', 'Deleted', 'Order removed from My Orders.');
    });
  const question =
    'Do you want to permanently delete this order from My Orders?\n\nThe tailor keeps it.';
  workspaceAlert(workspace, 'info', 'Delete Order', question, [
    { text: 'Cancel', style: 'cancel' },
    { text: 'Delete', style: 'destructive', onPress: () => void remove() },
  ]);
}
