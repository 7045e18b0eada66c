import { type Fields, fieldsOf, firstOf, firstText, numberOf, timeOf } from '@/base/fields';
import { orders, showOrder } from '../orders/orders';
import { formatAmount } from '../records/money/formatAmount';
import { listBrovikCofraPayments } from '../records/money/paymentRequests';
import type { BrovikOrder } from '../records/work/orders';
import { frame } from '../workspace/frame';
import { loader } from '../workspace/jobs';
import { slice } from '../workspace/slices';
import { buildTimelineEntry } from '../workspace/telling/history';
import type { Workspace, WorkspaceJob } from '../workspace/workspace.types';

/** What clients have paid in the wallet, as the server reports it. */
export const payments = slice('payments', () => ({ cofraPayments: [] as Fields[] }));

export const paymentsLoader = loader({
  what: 'payments',
  inputs: (workspace) => frame.of(workspace).workspaceMode === 'business' && [],
  load: ({ me }) => listBrovikCofraPayments(me, 500),
  take: (workspace, cofraPayments) => payments.change(workspace, { cofraPayments }),
  watch: ({ me }) => ({ brovik_cofra_payments: `tailor_uid=eq.${me}` }),
});

export const entriesOf = (list: unknown): Fields[] => (Array.isArray(list) ? list : []);

/** Two invoices may have the same number, so it only counts in a payment that names nothing surer. */
function concerns(order: BrovikOrder, orderId: string, piId: string, piNo: string): boolean {
  if (orderId) return orderId === order.id;
  if (piId) return piId === order.piV2Id;
  return piNo !== '' && piNo === order.piNo;
}

/**
 * The order with a payment that it hasn't counted yet; the same order if there is nothing to add. The
 * server does this too: here it serves orders whose own changes still wait for a network.
 */
export function withPayment(workspace: Workspace, order: BrovikOrder, row: Fields): BrovikOrder {
  const payment = fieldsOf(row.payment);
  const id = firstText(row, 'id');
  const piId = firstText(row, 'pi_id', 'piId');
  const piNo = firstText(row, 'pi_no', 'piNo', 'master_ref', 'masterRef');
  const orderId = firstText(row, 'order_id', 'orderId') || firstText(payment, 'orderId');
  if (!concerns(order, orderId, piId, piNo)) return order;
  const intentId = firstText(row, 'intent_id', 'intentId');
  const paymentId = intentId || firstText(payment, 'cofraTransactionId') || id;
  const counted = entriesOf(order.cofraPayments);
  if (counted.some((entry) => firstText(entry, 'paymentId', 'intentId', 'id') === paymentId)) {
    return order;
  }
  const amount = numberOf(row.amount) || numberOf(payment.amount);
  const total = order.totalAmount;
  const before = numberOf(order.paidAmount) || numberOf(order.depositPaid);
  const paidAmount = Math.min(total, before + amount);
  const balance = Math.max(0, total - paidAmount);
  const status = balance === 0 ? 'paid' : paidAmount > 0 ? 'partial' : 'sent';
  const createdAt = timeOf(firstOf(row, 'created_at', 'createdAt')) || Date.now();
  const facts = {
    ...{ amount, piId, piNo, paymentId },
    receivableId: firstText(row, 'receivable_id', 'receivableId'),
  };
  const extent = status === 'paid' ? 'full' : 'part';
  return {
    ...order,
    paidAmount,
    depositPaid: paidAmount,
    balance,
    paymentStatus: status,
    piStatus: status,
    lastPayment: row.payment ?? { amount, createdAt, paymentSource: 'cofra' },
    lastPaymentAt: createdAt,
    cofraPayments: [...counted, { id, intentId, ...facts, createdAt, source: 'cofra' }],
    notifications: [
      ...entriesOf(order.notifications),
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
    frame.of(workspace).workspaceMode === 'business' && [
      payments.of(workspace).cofraPayments,
      orders.of(workspace).orders,
    ],
  start(workspace) {
    const { cofraPayments } = payments.of(workspace);
    if (!cofraPayments.length) return;
    for (const order of orders.of(workspace).orders) {
      const paid = cofraPayments.reduce<BrovikOrder>(
        (now, row) => withPayment(workspace, now, row),
        order,
      );
      if (paid !== order) showOrder(workspace, paid);
    }
  },
};
