import { formatAmount, majorUnits, parseMoney } from '@/base/money';

export { formatAmount };

/** "12,500", as it stands in a field. */
export const typedAmount = (amount: number | null): string =>
  amount === null ? '' : formatAmount(amount).replace('₦', '');

/** In naira. No garment costs more, and charges and sums of such amounts count exactly. */
const most = 1e11;

/** Naira from what somebody has typed. Null while it can't be read. */
export function amountIn(typed: string): number | null {
  const money = parseMoney(typed);
  const amount = money && majorUnits(money);
  return amount !== null && amount <= most ? amount : null;
}
