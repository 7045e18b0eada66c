import { type Fields, firstText } from '@/base/fields';
import { repeatInForeground } from '@/platform/app/repeatInForeground';
import { supabase } from '@/server/client';
import { watchRows } from '@/server/watchRows';

/** "waiting": it isn't open for payment, as sending it broke off, or it is somebody else's. */
export type InvoiceState = 'waiting' | 'open' | 'paid' | 'refunded' | 'cancelled';

const table = 'cofra_receivables';

const states: Readonly<Record<string, InvoiceState>> = {
  created: 'waiting',
  sent_awaiting_payment: 'open',
  cancelled: 'cancelled',
};

export interface ShownInvoice {
  state: InvoiceState;
  /** What it comes to now, in naira: the price may have changed since the message. */
  total?: number;
}

async function readInvoice(reference: string): Promise<ShownInvoice> {
  const query = supabase.from(table).select('status, payment_status, financial_status, total');
  const { data } = await query.eq('cofra_reference', reference).maybeSingle().throwOnError();
  // Until it is sent, only the business can read it.
  if (!data) return { state: 'waiting' };
  return { state: stateOf(data), total: Number(data.total) };
}

function stateOf(row: Fields): InvoiceState {
  if (firstText(row, 'financial_status') === 'returned') return 'refunded';
  if (firstText(row, 'payment_status') === 'paid') return 'paid';
  return states[firstText(row, 'status')] ?? 'open';
}

/** Tells how an invoice stands in the wallet, now and later. Returns the function that ends this. */
export function followInvoice(
  reference: string,
  take: (invoice: ShownInvoice) => void,
): () => void {
  let isCurrent = true;
  const read = () =>
    void readInvoice(reference).then(
      (invoice) => isCurrent && take(invoice),
      (error) => console.warn('[Chat] invoice not read', error),
    );
  const ends = [
    watchRows({
      name: 'chat_invoice',
      tables: { [table]: `cofra_reference=eq.${reference}` },
      onChange: read,
      onGap: read,
    }),
    repeatInForeground(read),
  ];
  read();
  return () => {
    isCurrent = false;
    for (const end of ends) end();
  };
}
