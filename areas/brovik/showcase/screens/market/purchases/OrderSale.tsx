import { Button } from '@/ui/Button';
import { frame } from '../../../../workspace/frame';
import { useWorkspace } from '../../../../workspace/screens/useWorkspace';

/** In an order of the market: leads to where the seller packs and sends the garment. */
export function OrderSale() {
  const workspace = useWorkspace();
  return (
    <Button
      label="Open in Market"
      onPress={() => frame.change(workspace, { activeTab: 'marketplace', orderDetail: null })}
    />
  );
}
