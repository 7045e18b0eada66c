import { textOf } from '@/base/fields';
import { formatAmount } from '@/base/money';
import type { BrovikProformaInvoice } from '../records/money/invoices';
import { isMarketPurchase } from '../requests/terms';

/** "₦85,000", from naira as records have them. Other currencies have their code. */
export const formatMoney = (amount: unknown, currencyCode: unknown = 'NGN'): string =>
  formatAmount(amount, textOf(currencyCode).trim().toUpperCase() || 'NGN');

export interface Charge {
  label: string;
  /** In naira. */
  amount: number;
}

/** What the total of an invoice consists of, so that its rows add up. */
export function chargesOf(invoice: BrovikProformaInvoice): Charge[] {
  const optional = [
    { label: 'Fabric Cost', amount: invoice.fabricCost },
    { label: `VAT (${invoice.vatPct}%)`, amount: invoice.vatAmount },
    { label: `VANTIC (${invoice.vanticPercent}%)`, amount: invoice.vanticAmount },
    { label: `FGC (${invoice.fgcPercent}%)`, amount: invoice.fgcAmount },
    { label: 'Delivery', amount: invoice.deliveryFee },
    { label: `DGC (${invoice.dgcPercent}%)`, amount: invoice.dgcAmount },
  ];
  return [
    {
      label: isMarketPurchase(invoice) ? 'Garment' : 'Labour Amount',
      amount: invoice.labourAmount,
    },
    ...optional.filter((charge) => charge.amount > 0),
  ];
}
