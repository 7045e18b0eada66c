import { formatMoney, moneyOf } from '@/base/money';

/** "₦12,500", from naira as records have them. */
export const formatAmount = (amount: unknown): string => formatMoney(moneyOf(Number(amount) || 0));

/** "12,500", as it stands in a field. */
export const typedAmount = (amount: number | null): string =>
  amount === null ? '' : formatAmount(amount).replace('₦', '');
