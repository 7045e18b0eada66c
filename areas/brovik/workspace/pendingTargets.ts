import { keptInbox } from '@/navigation/inbox';
import { onReturnToForeground } from '@/platform/app/appState';
import { onceFound } from '@/store/onceFound';
import { frame, openTab, shownDetailOf } from './frame';
import type { BrovikTabKey, BrovikWorkspaceMode } from './tabs';
import type { Workspace, WorkspaceJob } from './workspace.types';

/** Where notifications lead. Rooms add what else is to be shown, as their `targets`. */
const places: Readonly<Record<string, [BrovikWorkspaceMode, BrovikTabKey]>> = {
  individual_received_cards: ['individual', 'findTailor'],
  individual_handshakes: ['individual', 'findTailor'],
  individual_following: ['individual', 'findTailor'],
  individual_client_proforma: ['individual', 'clientInvoices'],
  individual_client_requests: ['individual', 'requests'],
  individual_client_order: ['individual', 'myOrders'],
  individual_market: ['individual', 'marketplace'],
  business_clients_colleagues: ['business', 'clients'],
  business_pending_handshakes: ['business', 'clients'],
  business_incoming_orders: ['business', 'businessOrders'],
  business_market: ['business', 'marketplace'],
  business_order: ['business', 'businessOrders'],
  business_funds: ['business', 'funds'],
  business_invoice: ['business', 'invoices'],
  individual_dispute_case: ['individual', 'dashboard'],
  business_dispute_case: ['business', 'dashboard'],
  business_sublet: ['business', 'sublet'],
  shop_id: ['individual', 'findTailor'],
};

/** Opens the tab that belongs to the target, and what the rooms show there for it. */
export function openTarget(workspace: Workspace, target: string, value = ''): void {
  const place = Object.hasOwn(places, target) && places[target];
  if (!place) return;
  const [workspaceMode, activeTab] = place;
  openTab(workspace, activeTab, workspaceMode);
  showTarget(workspace, target, value);
}

/** Opens a record that the person was told of. Until its list has it, that shows, and stays if they go on. */
export function openOnceListed<Found>(
  workspace: Workspace,
  find: () => Found | undefined,
  open: (found: Found) => void,
): void {
  const placeNow = () => {
    const now = frame.of(workspace);
    return [now.workspaceMode, now.activeTab, shownDetailOf(now)].join();
  };
  const place = placeNow();
  const isWaiting = () => workspace.isOpen() && placeNow() === place;
  onceFound(workspace.store, { find, isWaiting, open });
}

/** Shows it wherever the person is. */
export function showTarget(workspace: Workspace, target: string, value: string): void {
  for (const { targets } of workspace.rooms) targets?.[target]?.(workspace, value);
}

/**
 * Opens what the main app has sent the person here for: a notification counts more than a card. A workspace
 * that is open already only comes to the front again.
 */
export const pendingTargets: WorkspaceJob = {
  inputs: () => [],
  start(workspace, isCurrent) {
    async function follow() {
      const shopId = await keptInbox.take('BROVIK_PENDING_FIND_TAILOR_SHOP_ID');
      if (shopId && isCurrent()) openTarget(workspace, 'shop_id', shopId);
      const target = await keptInbox.take('BROVIK_PENDING_NOTIFICATION_TARGET');
      const requestId = await keptInbox.take('BROVIK_PENDING_NOTIFICATION_REQUEST_ID');
      const recordId = await keptInbox.take('BROVIK_PENDING_NOTIFICATION_RECORD_ID');
      if (target && isCurrent()) openTarget(workspace, target, requestId || recordId || '');
    }
    const look = () =>
      void follow().catch((error) =>
        console.warn('[BrovikManagerNative] pending notification target load failed', error),
      );
    look();
    return onReturnToForeground(look);
  },
};
