import { timeOf } from '@/base/fields';
import type { BrovikOrder } from '../records/work/orders';
import type { ClientRecordSource, Workspace } from '../workspace/workspace.types';
import { openJob } from './beginJob';
import { orders } from './orders';
import { proformas } from './proformas';

const owesNothing = ['draft', 'cancelled'];

/** Clients in Orvanta owe what they were sent. To others, nothing can be sent here. */
const balanceOf = (
  { id, status, balance, clientUid }: BrovikOrder,
  sent: ReadonlySet<string>,
): number =>
  owesNothing.includes(status) || !balance || (clientUid && !sent.has(id)) ? 0 : balance;

const sentOrders = (workspace: Workspace) =>
  new Set(
    proformas
      .of(workspace)
      .businessProformas.filter(({ deliveryStatus }) => deliveryStatus === 'sent')
      .map(({ orderId }) => orderId),
  );

/** The jobs, for the pages of their clients. */
export const clientRecords: ClientRecordSource = (workspace) => {
  const sent = sentOrders(workspace);
  return orders.of(workspace).orders.map((order) => ({
    id: order.id,
    type: 'Order',
    clientId: order.clientId || null,
    clientName: order.clientName,
    title: order.serialNo || 'Job created',
    subtitle: order.description || order.status || 'Tailoring job',
    at: timeOf(order.createdAt ?? order.updatedAt) || 0,
    balance: balanceOf(order, sent),
    open: () => openJob(workspace, order),
  }));
};
