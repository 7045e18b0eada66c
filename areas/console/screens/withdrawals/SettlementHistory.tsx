/*
 * Hands the settled withdrawals to Queue with a max of 10 and says how a row reads. A missing
 * reference or owner is replaced by a fixed text. The rows carry no buttons, so nothing is decided
 * from here.
 */
import { inTitle } from '@/base/inWords';
import { formatMoney, moneyOf } from '@/base/money';
import { settlementHistory } from '../../withdrawals/payoutRequests';
import { Queue } from '../pieces/Queue';

export const SettlementHistory = () => (
  <Queue
    title="SETTLEMENT HISTORY"
    list={settlementHistory}
    max={10}
    empty={{
      icon: 'checkmark-done-outline',
      title: 'No settled withdrawals',
      note: 'Settled Cofra withdrawals will appear here.',
    }}
    describe={({ netAmount, requestType, settlementReference, ownerName }) => ({
      title: formatMoney(moneyOf(netAmount)),
      notes: [
        `${inTitle(requestType)} · SETTLED`,
        `${settlementReference || 'No reference'} · ${ownerName || 'unknown user'}`,
      ],
      tag: 'PAID',
    })}
  />
);
