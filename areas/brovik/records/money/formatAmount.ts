import { formatMoney, moneyOf } from '@/base/money';

/** "₦12,500", from naira as records have them. */
export const formatAmount = (amount: unknown): string => formatMoney(moneyOf(Number(amount) || 0));
