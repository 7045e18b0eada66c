import { inWords } from '@/base/inWords';
import { bargainResolution, clientOrders } from '../../orders/clientOrders';
import { packagingVideoRequired } from '../../proof/handover';
import type { BrovikMarketAgreement } from '../../records/showcase/market';
import { updateMarketAgreementState } from '../../records/showcase/sales';
import type { BrovikJobRequest } from '../../records/work/jobRequests';
import { attempt } from '../../requests/moves';
import { isMarketPurchase } from '../../requests/terms';
import { workspaceAlert } from '../../workspace/alerts';
import { frame, openTab } from '../../workspace/frame';
import { sendBrovikPush } from '../../workspace/telling/pushes';
import type { Workspace } from '../../workspace/workspace.types';
import { market } from '../listings/market';

/** Shows a sale as it is stored, in place of its earlier state. */
export const showAgreement = (workspace: Workspace, shown: BrovikMarketAgreement): void =>
  market.change(workspace, ({ marketAgreements }) => ({
    marketAgreements: marketAgreements.some(({ id }) => id === shown.id)
      ? marketAgreements.map((each) => (each.id === shown.id ? shown : each))
      : [shown, ...marketAgreements],
  }));

/** Shows a buyer the purchase in the market. */
export function openPurchase(workspace: Workspace, openPurchaseId: string): void {
  market.change(workspace, { openPurchaseId });
  frame.change(workspace, { activeTab: 'marketplace' });
}

/** The buyer's requests that a seller has still to answer, or that are bargained for. */
export const openBargainsIn = (sent: readonly BrovikJobRequest[]): BrovikJobRequest[] =>
  sent.filter((each) => isMarketPurchase(each) && bargainResolution(each) === 'In Bargain');

/** Shows a buyer the request in My Orders, where the bargain goes on. */
export function openBargain(workspace: Workspace, selectedBargainId: string): void {
  clientOrders.change(workspace, { selectedBargainId });
  frame.change(workspace, { activeTab: 'myOrders' });
}

/** Shows a seller where the garment of an order is packed and sent. */
export function openSale(workspace: Workspace, openSaleId: string): void {
  market.change(workspace, { openSaleId });
  openTab(workspace, 'marketplace');
}

/** The steps of a paid garment on its way to the buyer. */
export const fulfilmentSteps = ['paid', 'packaged', 'in_transit', 'delivered'] as const;

export type FulfilmentStep = (typeof fulfilmentSteps)[number];

/** "IN TRANSIT" */
export const stepInWords = (status: string): string => inWords(status).toUpperCase();

export const titleOfSale = ({ listingSnapshot, listingId }: BrovikMarketAgreement): string =>
  listingSnapshot.title || listingId;

/** Whether the packing was filmed, or needn't be. */
export const isPackingProved = (workspace: Workspace, sale: BrovikMarketAgreement): boolean =>
  Boolean(sale.packagingEvidenceId) || !packagingVideoRequired(workspace, sale);

const obstacles = {
  packaged: {
    early: 'Packaging can be confirmed only by the T/B after full Cofra payment.',
    unproved:
      'Record and upload the mandatory Market packaging video before Mark Packaged becomes available.',
  },
  in_transit: {
    early: 'The garment must be marked Packaged before it can move In Transit.',
    unproved: 'Packaging evidence must be complete before the Market sale can move In Transit.',
  },
};

/** What the next step of the seller is, whether or not the packing is proved. */
export function nextFulfilment({
  paymentStatus,
  fulfilmentStatus,
}: BrovikMarketAgreement): 'packaged' | 'in_transit' | null {
  if (fulfilmentStatus === 'packaged') return 'in_transit';
  return paymentStatus === 'paid' && fulfilmentStatus === 'paid' ? 'packaged' : null;
}

/** The seller has packed the garment, or sent it. Only its buyer can say that it has arrived. */
export async function setMarketFulfilment(
  workspace: Workspace,
  sale: BrovikMarketAgreement,
  target: 'packaged' | 'in_transit',
): Promise<void> {
  if (sale.sellerUid !== workspace.me || nextFulfilment(sale) !== target) {
    workspaceAlert(workspace, 'info', 'Market Fulfilment', obstacles[target].early);
    return;
  }
  if (!isPackingProved(workspace, sale)) {
    const title = 'Packaging Evidence Required';
    workspaceAlert(workspace, 'info', title, obstacles[target].unproved);
    return;
  }
  const failure: [string, string] = ['Market Fulfilment', 'Unable to update fulfilment.'];
  const isStored = await attempt(workspace, failure, async () => {
    const time = target === 'packaged' ? 'packagedAt' : 'inTransitAt';
    const changes = { fulfilmentStatus: target, [time]: Date.now() };
    showAgreement(workspace, await updateMarketAgreementState(sale.id, changes));
  });
  if (isStored) await sendBrovikPush(sale.buyerUid, 'brovik-market-fulfilment', sale.id);
}
