import { Button } from '@/ui/Button';
import type { BrovikOrder } from '../../../../records/work/orders';
import { useWorkspace } from '../../../../workspace/screens/useWorkspace';
import { openSale } from '../../../purchases/agreements';

/** In an order of the market: leads to where the seller packs and sends the garment. */
export function OrderSale({ order }: { order: BrovikOrder }) {
  const workspace = useWorkspace();
  return (
    <Button
      label="Open in Market"
      onPress={() => openSale(workspace, order.marketAgreementId ?? '')}
    />
  );
}
