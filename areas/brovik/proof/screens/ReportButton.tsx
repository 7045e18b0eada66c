/*
 * Offers a button that hands a transaction to openProblemReport and leaves it to that function
 * what is opened. Running it through useTask lets the button show that the call is under way.
 */
import { useTask } from '@/store/useTask';
import { Button } from '@/ui/Button';
import type { TransactionType } from '../../records/proof/evidence';
import type { Transaction } from '../../records/proof/transactions';
import { useWorkspace } from '../../workspace/screens/useWorkspace';
import { openProblemReport } from '../cases';

interface ReportButtonProps {
  /**
   * Must fit the transaction, since the two are passed on together as they are.
   */
  type: TransactionType;
  transaction: Transaction;
  label: string;
}

/** Leads to the case that is under way, or to the form for a new one. */
export function ReportButton({ type, transaction, label }: ReportButtonProps) {
  const workspace = useWorkspace();
  const opening = useTask('The case could not be opened.');
  return (
    <Button
      kind="quiet"
      icon="flag-outline"
      label={label}
      busy={opening.isBusy}
      onPress={() => void opening.run(() => openProblemReport(workspace, type, transaction))}
    />
  );
}
