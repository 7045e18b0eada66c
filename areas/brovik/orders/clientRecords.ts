/*
 * Maps the orders held in the workspace to entries for client pages, with fallbacks for blank
 * titles and subtitles, 0 for an unknown time, and an opener that leads to the job.
 */
import { timeOf } from '@/base/fields';
import type { ClientRecordSource } from '../workspace/workspace.types';
import { openJob } from './beginJob';
import { orders } from './orders';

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
    open: () => openJob(workspace, order),
  }));
