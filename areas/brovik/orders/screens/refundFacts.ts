import { type Fields, numberOf } from '@/base/fields';
import type { Fact } from '@/ui/records/Facts';
import { formatAmount } from '../../records/money/formatAmount';

/** What came back of the payment for an order, or of its invoice. Nothing, as long as nothing has. */
export const refundFacts = ({ refundedAmount }: Fields, format = formatAmount): Fact[] =>
  numberOf(refundedAmount) > 0 ? [{ label: 'Given Back', value: format(refundedAmount) }] : [];
