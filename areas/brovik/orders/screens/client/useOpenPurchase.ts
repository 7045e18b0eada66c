import type { BrovikOrder } from '../../../records/work/orders';
import { isMarketPurchase } from '../../../requests/terms';
import { useRoomScreens } from '../../../workspace/screens/roomScreens';
import { useWorkspace } from '../../../workspace/screens/useWorkspace';

/** What leads to a garment of the market. Null for orders that a tailor makes. */
export function useOpenPurchase(order: BrovikOrder): (() => void) | null {
  const workspace = useWorkspace();
  const open = useRoomScreens().find((room) => room.openPurchase)?.openPurchase;
  if (!open || !isMarketPurchase(order)) return null;
  return () => open(workspace, order.marketAgreementId ?? '');
}
