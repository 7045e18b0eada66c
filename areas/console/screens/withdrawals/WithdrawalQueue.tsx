/*
 * Lists the withdrawals that wait and lets staff open one of them. REVIEW puts the row's request
 * into the page's withdrawalReview store, which WithdrawalReview watches to show its panel. No
 * decision is made here.
 */
import { inTitle } from '@/base/inWords';
import { formatMoney, moneyOf } from '@/base/money';
import { withdrawalReview } from '../../withdrawals/decisions';
import { destinationOf, withdrawalQueue } from '../../withdrawals/payoutRequests';
import { Queue } from '../pieces/Queue';
import { useConsole } from '../useConsole';

export function WithdrawalQueue() {
  // Taken while rendering, because useConsole is a hook and may not be called in a press handler.
  // The handlers below only use the store it led to.
  const review = withdrawalReview(useConsole());
  return (
    <Queue
      title="WITHDRAWAL QUEUE"
      list={withdrawalQueue}
      max={10}
      empty={{
        icon: 'wallet-outline',
        title: 'No pending withdrawals',
        note: 'New Cofra withdrawal and payout requests will appear here.',
      }}
      describe={(request) => ({
        title: formatMoney(moneyOf(request.netAmount)),
        notes: [
          `${inTitle(request.requestType)} · ${request.status.toUpperCase()}`,
          `Fee ${formatMoney(moneyOf(request.fee))} · ${request.currency} · ${request.ownerName || 'unknown user'}`,
          ...(request.destinationAccountId
            ? [`${destinationOf(request)} · ${request.accountName}`]
            : []),
        ],
        buttons: [{ label: 'REVIEW', onPress: () => review.setState({ request }) }],
      })}
    />
  );
}
