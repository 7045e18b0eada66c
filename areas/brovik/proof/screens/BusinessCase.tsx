import { useEffect } from 'react';

import { repeatInForeground } from '@/platform/app/repeatInForeground';
import { Button } from '@/ui/Button';
import type { TransactionType } from '../../records/proof/evidence';
import type { Transaction } from '../../records/proof/transactions';
import type { BrovikOrder } from '../../records/work/orders';
import { useSlice, useWorkspace } from '../../workspace/screens/useWorkspace';
import { caseEvents } from '../caseEvents';
import { loadDisputeCase } from '../cases';
import {
  eligibility,
  refreshReportedCases,
  refreshTransactionEligibility,
  transactionKey,
} from '../eligibility';
import { Frame } from './Frame';
import { Note } from './Note';
import { ReportButton } from './ReportButton';

/** Reads it now, after the receipt, whenever something has happened in a case, and at each return. */
export function useEligibility(
  type: TransactionType,
  { id, receiptConfirmedAt }: Transaction,
): void {
  const workspace = useWorkspace();
  const news = useSlice(
    caseEvents,
    ({ events }) => events.filter((event) => event.transactionId === id).length,
  );
  useEffect(() => {
    const refresh = () => void refreshTransactionEligibility(workspace, type, id);
    refresh();
    return repeatInForeground(refresh);
  }, [workspace, type, id, receiptConfirmedAt, news]);
}

/** Keeps up to date which of these the business has cases about. It reads them all at once. */
export function useReportedCases(type: TransactionType, ids: readonly string[]): void {
  const workspace = useWorkspace();
  const wanted = ids.join(' ');
  const news = useSlice(
    caseEvents,
    ({ events }) => events.filter(({ transactionId }) => ids.includes(transactionId)).length,
  );
  useEffect(() => {
    if (!wanted) return;
    const refresh = () => void refreshReportedCases(workspace, type, wanted.split(' '));
    refresh();
    return repeatInForeground(refresh);
  }, [workspace, type, wanted, news]);
}

interface CasesProps {
  type: TransactionType;
  /** Of the order or the sale. */
  id: string;
}

const useCases = ({ type, id }: CasesProps) =>
  useSlice(eligibility, (now) => now.reportedCases[transactionKey(type, id)]) ?? [];

/** Both sides can read later what was decided. */
export function EndedCases(transaction: CasesProps) {
  const workspace = useWorkspace();
  return useCases(transaction)
    .filter(({ isOpen }) => !isOpen)
    .map(({ id, reference }) => (
      <Button
        key={id}
        compact
        kind="link"
        label={`Read ended case ${reference}`}
        onPress={() => loadDisputeCase(workspace, id)}
      />
    ));
}

interface BusinessCaseProps {
  type: TransactionType;
  transaction: Transaction;
}

/** Leads the business to the problems that were reported of its order or sale, once they are read. */
export function BusinessCase({ type, transaction }: BusinessCaseProps) {
  const { id } = transaction;
  const reported = useCases({ type, id });
  if (!reported.length) return null;
  return (
    <Frame type={type}>
      {reported.some(({ isOpen }) => isOpen) && (
        <>
          <Note
            title="A problem was reported"
            text="Both sides and Tovrin, Orvanta’s customer care, write in its case."
          />
          <ReportButton type={type} transaction={transaction} label="Open Tovrin Case" />
        </>
      )}
      <EndedCases type={type} id={id} />
    </Frame>
  );
}

export function OrderCase({ order }: { order: BrovikOrder }) {
  useReportedCases('order', [order.id]);
  return <BusinessCase type="order" transaction={order} />;
}
