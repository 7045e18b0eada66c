import { type Fields, firstOf, numberOf } from '@/base/fields';
import { formatWithCode, moneyOf } from '@/base/money';
import { isMarketPurchase } from '../requests/terms';

/** "₦85,000.00", from naira as records have them. Other currencies have their code. */
export function formatMoney(amount: unknown, currencyCode: unknown = 'NGN'): string {
  const code = String(currencyCode ?? '')
    .trim()
    .toUpperCase();
  const text = formatWithCode(moneyOf(numberOf(amount), code || 'NGN'));
  return code && code !== 'NGN' ? text : text.replace('NGN\u00a0', code && '₦');
}

export interface Charge {
  label: string;
  /** In naira. */
  amount: number;
}

const percentOf = (invoice: Fields, ...names: string[]) => numberOf(firstOf(invoice, ...names));

/** What the total of an invoice consists of, so that its rows add up. */
export function chargesOf(invoice: Fields): Charge[] {
  const isPurchase = isMarketPurchase(invoice);
  const amount = (...names: string[]) => numberOf(firstOf(invoice, ...names));
  const vantic = percentOf(invoice, 'vanticPercent', 'orvantaServiceChargePct');
  const optional = [
    { label: 'Fabric Cost', amount: amount('fabricCost') },
    { label: `VAT (${percentOf(invoice, 'vatPct')}%)`, amount: amount('vatAmount') },
    {
      label: `VANTIC (${vantic}%)`,
      amount: amount('vanticAmount', 'orvantaServiceChargeAmount'),
    },
    { label: `FGC (${percentOf(invoice, 'fgcPercent')}%)`, amount: amount('fgcAmount') },
    { label: 'Delivery', amount: amount('deliveryFee') },
    { label: `DGC (${percentOf(invoice, 'dgcPercent')}%)`, amount: amount('dgcAmount') },
  ];
  return [
    {
      label: isPurchase ? 'Garment' : 'Labour Amount',
      amount: amount('labourAmount', 'subtotal', 'baseTailoringAmount'),
    },
    ...optional.filter((charge) => charge.amount > 0),
  ];
}
