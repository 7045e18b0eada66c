import { timeOf } from '@/base/fields';
import { type Money, moneyOf } from '@/base/money';
import type { BrovikOrder } from '../records/work/orders';
import { frame } from '../workspace/frame';
import type { ClientRecordSource } from '../workspace/workspace.types';
import { orders } from './orders';

const owesNothing = ['draft', 'cancelled'];

const balanceOf = ({ status, balance }: BrovikOrder): Money | undefined =>
  owesNothing.includes(status) || !balance ? undefined : moneyOf(balance);

/** The jobs, for the pages of their clients. */
export const clientRecords: ClientRecordSource = (workspace) =>
  orders.of(workspace).orders.map((order) => ({
    id: order.id,
    type: 'Order',
    clientId: order.clientId || null,
    clientName: order.clientName,
    title: order.serialNo || 'Job created',
    subtitle: order.description || order.status || 'Tailoring job',
    at: timeOf(order.createdAt ?? order.updatedAt) || 0,
    balance: balanceOf(order),
    open: () => frame.change(workspace, { orderDetail: order }),
  }));
