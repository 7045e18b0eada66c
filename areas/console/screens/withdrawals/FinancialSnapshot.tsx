import { addMoney, formatMoney, minorUnits, moneyOf } from '@/base/money';
import { financialAudits } from '../../audit/auditLog';
import { settlementHistory, withdrawalQueue } from '../../withdrawals/payoutRequests';
import { Block } from '../pieces/Block';
import { NoteCard } from '../pieces/NoteCard';
import { useRows } from '../useConsole';

export function FinancialSnapshot() {
  const requests = useRows(withdrawalQueue);
  const settled = useRows(settlementHistory).length;
  const value = addMoney(minorUnits(0), ...requests.map(({ netAmount }) => moneyOf(netAmount)));
  return (
    <Block title="Mobile Financial Dashboard Summary">
      <NoteCard
        title="Cofra Financial Snapshot"
        notes={[
          `Pending Withdrawals: ${requests.length} · Settled: ${settled}`,
          `Pending Value: ${formatMoney(value)} · Audit Events: ${useRows(financialAudits).length}`,
        ]}
      />
    </Block>
  );
}
