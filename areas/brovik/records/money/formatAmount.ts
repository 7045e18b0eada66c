import { formatAmount } from '@/base/money';

export { formatAmount };

/** "12,500", as it stands in a field. */
export const typedAmount = (amount: number | null): string =>
  amount === null ? '' : formatAmount(amount).replace('₦', '');
