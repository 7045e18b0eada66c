import { orders, showOrder } from '../orders/orders';
import {
  type BrovikCofraPayment,
  cofraPaymentOf,
  countedPaymentsOf,
} from '../records/money/cofraPayments';
import { formatAmount } from '../records/money/formatAmount';
import { listBrovikCofraPayments } from '../records/money/paymentRequests';
import type { BrovikOrder } from '../records/work/orders';
import { isBusiness } from '../workspace/frame';
import { loader } from '../workspace/jobs';
import { slice } from '../workspace/slices';
import { buildTimelineEntry } from '../workspace/telling/history';
import type { Workspace, WorkspaceJob } from '../workspace/workspace.types';

/** What clients have paid in the wallet, as the server reports it. */
export const payments = slice('payments', () => ({ cofraPayments: [] as BrovikCofraPayment[] }));

export const paymentsLoader = loader({
  what: 'payments',
  inputs: (workspace) => isBusiness(workspace) && [],
  load: async ({ me }) => (await listBrovikCofraPayments(me, 500)).map(cofraPaymentOf),
  take: (workspace, cofraPayments) => payments.change(workspace, { cofraPayments }),
  watch: ({ me }) => ({ brovik_cofra_payments: `tailor_uid=eq.${me}` }),
});

/** Two invoices may have the same number, so it only counts in a payment that names nothing surer. */
function concerns({ orderId, piId, piNo }: BrovikCofraPayment, order: BrovikOrder): boolean {
  if (orderId) return orderId === order.id;
  if (piId) return piId === order.piV2Id;
  return piNo !== '' && piNo === order.piNo;
}

/**
 * The order with a payment that it hasn't counted yet; the same order if there is nothing to add. The
 * server does this too: here it serves orders whose own changes still wait for a network.
 */
export function withPayment(
  workspace: Workspace,
  order: BrovikOrder,
  payment: BrovikCofraPayment,
): BrovikOrder {
  if (!concerns(payment, order)) return order;
  const { id, paymentId, intentId, piId, piNo, receivableId, amount, createdAt } = payment;
  if (countedPaymentsOf(order).some((counted) => counted.paymentId === paymentId)) return order;
  const total = order.totalAmount;
  const paidAmount = Math.min(total, order.paidAmount + amount);
  const balance = Math.max(0, total - paidAmount);
  const status = balance === 0 ? 'paid' : paidAmount > 0 ? 'partial' : 'sent';
  const facts = { amount, piId, piNo, paymentId, receivableId };
  const extent = status === 'paid' ? 'full' : 'part';
  return {
    ...order,
    paidAmount,
    depositPaid: paidAmount,
    balance,
    paymentStatus: status,
    cofraPayments: [...order.cofraPayments, { id, intentId, ...facts, createdAt, source: 'cofra' }],
    notifications: [
      ...order.notifications,
      {
        ...{ id: `PAY-NOT-${paymentId}`, type: 'cofra_payment_received', read: false, createdAt },
        title: extent === 'full' ? 'Full Payment Received' : 'Part Payment Received',
        message: `Cofra payment of ${formatAmount(amount)} received. Balance ${formatAmount(balance)}.`,
        ...{ ...facts, paidAmount, balance },
      },
    ],
    timeline: [
      ...order.timeline,
      buildTimelineEntry(
        workspace,
        `cofra_${extent}_payment`,
        `Cofra ${extent} payment received`,
        // The server's own entry, if it comes later, takes this one's place.
        { id: `TL-${id}`, ...facts, paidAmount, balance },
      ),
    ],
    updatedAt: Date.now(),
  };
}

/** Runs whenever payments or orders have loaded: an older copy of an order may lack some. */
export const applyPayments: WorkspaceJob = {
  inputs: (workspace) =>
    isBusiness(workspace) && [payments.of(workspace).cofraPayments, orders.of(workspace).orders],
  start(workspace) {
    const { cofraPayments } = payments.of(workspace);
    if (!cofraPayments.length) return;
    for (const order of orders.of(workspace).orders) {
      const paid = cofraPayments.reduce<BrovikOrder>(
        (now, payment) => withPayment(workspace, now, payment),
        order,
      );
      if (paid !== order) showOrder(workspace, paid);
    }
  },
};
