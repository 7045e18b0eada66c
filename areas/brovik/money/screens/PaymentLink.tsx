/*
 * Shows the button that opens a payment request, with the problem above it if opening fails.
 * OrderPayment picks the invoice for an order and leaves the rest to PaymentLink.
 */
import { useTask } from '@/store/useTask';
import { Banner } from '@/ui/Banner';
import { Button } from '@/ui/Button';
import type { BrovikProformaInvoice } from '../../records/money/invoices';
import type { BrovikOrder } from '../../records/work/orders';
import { useSlice, useWorkspace } from '../../workspace/screens/useWorkspace';
import { clientCenter, isPayable, openProformaPaymentRequest } from '../clientCenter';

/** Leads a client to where an invoice is paid. */
export function PaymentLink({ invoice }: { invoice: BrovikProformaInvoice }) {
  const workspace = useWorkspace();
  // Holds the busy state and the problem of this one button; an empty problem means there is no
  // banner.
  const opening = useTask('The payment request could not be loaded.');
  return (
    <>
      {opening.problem !== '' && <Banner kind="error" message={opening.problem} />}
      <Button
        label="View Payment Request"
        busy={opening.isBusy}
        onPress={() => void opening.run(() => openProformaPaymentRequest(workspace, invoice))}
      />
    </>
  );
}

/** In a client's order, while there is something to pay. */
export function OrderPayment({ order }: { order: BrovikOrder }) {
  // The first payable invoice of this order. Without one the section disappears, so a client sees
  // no button for what can't be paid.
  const invoice = useSlice(clientCenter, ({ clientProformas }) =>
    clientProformas.find((each) => each.orderId === order.id && isPayable(each)),
  );
  return invoice ? <PaymentLink invoice={invoice} /> : null;
}
