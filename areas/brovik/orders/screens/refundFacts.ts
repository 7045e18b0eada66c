import type { Fact } from '@/ui/records/Facts';
import { formatAmount } from '../../records/money/formatAmount';

interface Refundable {
  /** In naira. */
  refundedAmount: number;
}

/** What came back of the payment for an order, or of its invoice. Nothing, as long as nothing has. */
export const refundFacts = ({ refundedAmount }: Refundable, format = formatAmount): Fact[] =>
  refundedAmount > 0 ? [{ label: 'Given Back', value: format(refundedAmount) }] : [];
