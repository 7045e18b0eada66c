/*
 * Asks the order service for the production queue and sends it steps of the work and schedules.
 * Its answers are order rows, which `brovikOrderFromRow` turns into the same records that the
 * database functions return.
 */
import { TAILORING_API } from '@/config/tailoring';
import type { RequestOf } from '@/contract/api';
import { productionAction, productionQueue, productionSchedule } from '@/contract/tailoringOrders';
import { askService } from '../mapping/recordService';
import { type BrovikOrder, brovikOrderFromRow } from './orders';

const kind = 'BM_ORDER_API_ENABLED';

/** Of the service, where the build uses that. */
export async function readProductionQueue(): Promise<BrovikOrder[] | null> {
  // Null says that this build does not use the service, whereas an empty array is a queue without
  // orders.
  if (!TAILORING_API[kind]) return null;

  const { orders, summary } = await askService(kind, productionQueue, {});
  // Keeps a partial queue from passing as the whole: a total of 12 with 10 orders throws.
  if (summary.total !== orders.length) throw new Error('Production queue response incomplete.');
  return orders.map(brovikOrderFromRow);
}

/** Takes a step of the work. The same one can be sent again. */
export const applyBrovikOrderProductionAction = async (
  step: RequestOf<typeof productionAction>,
): Promise<BrovikOrder> => brovikOrderFromRow(await askService(kind, productionAction, step));

export const applyBrovikOrderSchedule = async (
  schedule: RequestOf<typeof productionSchedule>,
): Promise<BrovikOrder> => brovikOrderFromRow(await askService(kind, productionSchedule, schedule));
