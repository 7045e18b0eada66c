/*
 * Puts the money side of the withdrawals desk into one note card. The counts come ready as text
 * from useCount, while the value is added up here from the net amounts of the queue's rows.
 */
import { addMoney, formatMoney, minorUnits, moneyOf } from '@/base/money';
import { financialAudits } from '../../audit/auditLog';
import { settlementHistory, withdrawalQueue } from '../../withdrawals/payoutRequests';
import { Block } from '../pieces/Block';
import { NoteCard } from '../pieces/NoteCard';
import { useCount, useRows } from '../useConsole';

export function FinancialSnapshot() {
  const requests = useRows(withdrawalQueue);
  const pending = useCount(withdrawalQueue);
  const value = addMoney(minorUnits(0), ...requests.map(({ netAmount }) => moneyOf(netAmount)));
  // Without rows the sum is zero, which is true only if the count is '0' as well. In other cases
  // the count's own text stands where the value would.
  const isKnown = requests.length > 0 || pending === '0';
  return (
    <Block title="Mobile Financial Dashboard Summary">
      <NoteCard
        title="Cofra Financial Snapshot"
        notes={[
          `Pending Withdrawals: ${pending} · Settled: ${useCount(settlementHistory)}`,
          `Pending Value: ${isKnown ? formatMoney(value) : pending} · Audit Events: ${useCount(financialAudits)}`,
        ]}
      />
    </Block>
  );
}
