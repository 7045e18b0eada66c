/*
 * Looks up the order's invoice and shows a button that opens it in the preview by putting its id
 * into the frame; nothing is sent here.
 */
import { Button } from '@/ui/Button';
import { invoiceOfOrder, proformas } from '../../orders/proformas';
import type { BrovikOrder } from '../../records/work/orders';
import { frame } from '../../workspace/frame';
import { useSlice, useWorkspace } from '../../workspace/screens/useWorkspace';
import { hasOldTotal, isBilled, isCancelled } from '../states';

/** Leads from an order to its invoice, which is sent from there. */
export function OrderInvoice({ order }: { order: BrovikOrder }) {
  const workspace = useWorkspace();
  const invoice = useSlice(proformas, invoiceOfOrder(order.id));
  if (!invoice) return null;
  // An old total counts even on a billed invoice, so that one too reads 'Invoice the Client'
  // again.
  const isToBeSent = (!isBilled(invoice) && !isCancelled(invoice)) || hasOldTotal(invoice);
  return (
    <Button
      kind="quiet"
      icon="document-text-outline"
      label={isToBeSent ? 'Invoice the Client' : 'View Invoice'}
      onPress={() => frame.change(workspace, { proformaPreview: invoice.id })}
    />
  );
}
