import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { ListRow } from '@/ui/ListRow';
import { SectionLabel } from '@/ui/SectionLabel';
import type { BrovikOrder } from '../../records/work/orders';
import { isMarketPurchase } from '../../requests/terms';
import { frame } from '../../workspace/frame';
import { useSlice, useWorkspace } from '../../workspace/screens/useWorkspace';
import { scopeText } from '../scopes';
import { openSection, pickOrderForSublet, subletDesk } from '../subletDesk';
import { inWords } from '../subletSteps';
import { sublets } from '../sublets';

/** Garments of the market are made already. */
export const mayBeSublet = (order: BrovikOrder): boolean =>
  !['cancelled', 'delivered'].includes(order.status) && !isMarketPurchase(order);

/** The parts of an order that others work on. */
export function OrderSublets({ order }: { order: BrovikOrder }) {
  const workspace = useWorkspace();
  const all = useSlice(sublets, (now) => now.sublets);
  const children = all.filter(({ parentOrderId }) => parentOrderId === order.id);
  const open = (openSubletId: string) => {
    openSection(workspace, 'outgoing');
    subletDesk.change(workspace, { openSubletId, parentOrderId: '' });
    frame.change(workspace, { orderDetail: null, activeTab: 'sublet' });
  };
  return (
    <>
      {children.length > 0 && (
        <Card padded={false}>
          <SectionLabel>Sublets</SectionLabel>
          {children.map((sublet, index) => (
            <ListRow
              key={sublet.id}
              inset
              chevron
              separator={index > 0}
              title={sublet.id}
              note={`${sublet.receivingShopId} · ${inWords(sublet.status)} · ${scopeText(sublet)}`}
              onPress={() => open(sublet.id)}
            />
          ))}
        </Card>
      )}
      <Button
        kind="quiet"
        icon="git-network-outline"
        label="Sublet Job"
        onPress={() => pickOrderForSublet(workspace, order.id)}
      />
    </>
  );
}
