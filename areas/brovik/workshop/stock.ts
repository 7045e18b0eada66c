/*
 * Sends each action of the stock page to the phone's own list or to the inventory service, as
 * `isStockShared` says. Callers get a boolean either way and needn't know which one it was.
 */
import type { BrovikOrder } from '../records/work/orders';
import type { Workspace } from '../workspace/workspace.types';
import {
  addInventoryMaterial,
  isStockShared,
  type MaterialForm,
  materialIn,
  numberIn,
  recordMaterialUsage,
  removeInventoryMaterial,
  restockMaterial,
} from './inventory';
import { applyInventoryAction, createSharedMaterial } from './sharedStock';

/* What the stock page does, on the phone or with the service. Each resolves with whether it was done. */

export async function addMaterial(workspace: Workspace, form: MaterialForm): Promise<boolean> {
  // A form that gives no material resolves with false before anything is sent.
  const material = materialIn(form);
  if (!isStockShared) return addInventoryMaterial(workspace, form);
  return material !== null && (await createSharedMaterial(workspace, material)) !== null;
}

/**
 * Turns the changed material or null into true or false. The reason for a null was already told by
 * `applyInventoryAction`, if there was one to tell.
 */
const change = async (...event: Parameters<typeof applyInventoryAction>): Promise<boolean> =>
  (await applyInventoryAction(...event)) !== null;

export async function takeMaterial(
  workspace: Workspace,
  id: string,
  typed: string,
  order?: BrovikOrder,
): Promise<boolean> {
  if (!isStockShared) return recordMaterialUsage(workspace, id, typed, order);
  // The typed text becomes a number here, while the phone's own list gets it as typed. `orderId`
  // is left out entirely without an order.
  return change(workspace, id, 'use', {
    qty: numberIn(typed),
    ...(order && { orderId: order.id }),
  });
}

export async function addOneMaterial(workspace: Workspace, id: string): Promise<boolean> {
  if (isStockShared) return change(workspace, id, 'restock', { qty: 1 });
  restockMaterial(workspace, id);
  return true;
}

export async function removeMaterial(workspace: Workspace, id: string): Promise<boolean> {
  if (isStockShared) return change(workspace, id, 'archive', {});
  removeInventoryMaterial(workspace, id);
  return true;
}
