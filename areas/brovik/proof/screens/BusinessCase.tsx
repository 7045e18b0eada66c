import { useEffect } from 'react';

import type { BrovikOrder } from '../../records/work/orders';
import { useSlice, useWorkspace } from '../../workspace/screens/useWorkspace';
import { eligibility, refreshTransactionEligibility, transactionKey } from '../eligibility';
import { Note } from './Note';
import { ReportButton } from './ReportButton';

/** Leads the business to a problem that was reported of its order. */
export function BusinessCase({ order }: { order: BrovikOrder }) {
  const workspace = useWorkspace();
  const { id } = order;
  useEffect(() => {
    void refreshTransactionEligibility(workspace, 'order', id);
  }, [workspace, id]);
  const hasCase = useSlice(
    eligibility,
    (now) =>
      now.transactionEligibility[transactionKey('order', id)]?.eligibilityPreservedByActiveCase,
  );
  if (!hasCase) return null;
  return (
    <Note title="A problem was reported" text="Both sides and Tovrin write in its case.">
      <ReportButton type="order" transaction={order} label="Open Tovrin Case" />
    </Note>
  );
}
