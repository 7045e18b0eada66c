import type { BrovikInventoryItem, BrovikMaterialUsage } from '../records/work/inventory';
import type { BrovikOrder } from '../records/work/orders';
import { slice } from '../workspace/slices';
import type { Workspace } from '../workspace/workspace.types';

/** The materials in the shop. Only this phone knows them. */
export const inventory = slice(
  'inventory',
  () => ({ inventoryItems: [] as BrovikInventoryItem[] }),
  ['inventoryItems'],
);

/** As typed. */
export interface MaterialForm {
  name: string;
  category: string;
  unit: string;
  qty: string;
  cost: string;
  reorderLevel: string;
}

export const emptyMaterial: MaterialForm = {
  name: '',
  category: 'Fabric',
  unit: 'yards',
  qty: '',
  cost: '',
  reorderLevel: '',
};

/** NaN unless it is a number of 0 or more. */
export function numberIn(typed: string): number {
  const number = Number(typed.replace(/,/g, ''));
  return Number.isFinite(number) && number >= 0 ? number : Number.NaN;
}

export const isLow = ({ qty, reorderLevel }: BrovikInventoryItem): boolean => qty <= reorderLevel;

/** Returns whether what was typed makes a material. */
export function addInventoryMaterial(workspace: Workspace, form: MaterialForm): boolean {
  const [name, qty, now] = [form.name.trim(), numberIn(form.qty), Date.now()];
  if (!name || Number.isNaN(qty)) return false;
  const added: BrovikInventoryItem = {
    id: `MAT-${now}`,
    name,
    category: form.category.trim() || 'Fabric',
    qty,
    unit: form.unit.trim() || 'unit',
    cost: numberIn(form.cost) || 0,
    reorderLevel: numberIn(form.reorderLevel) || 0,
    usedQty: 0,
    usageHistory: [],
    createdAt: now,
    updatedAt: now,
  };
  inventory.change(workspace, ({ inventoryItems }) => ({
    inventoryItems: [added, ...inventoryItems],
  }));
  return true;
}

const changeMaterial = (
  workspace: Workspace,
  id: string,
  change: (item: BrovikInventoryItem) => Partial<BrovikInventoryItem>,
) =>
  inventory.change(workspace, ({ inventoryItems }) => ({
    inventoryItems: inventoryItems.map((item) =>
      item.id === id ? { ...item, ...change(item), updatedAt: Date.now() } : item,
    ),
  }));

/** More may be used than was counted: all of it is on record, and nothing is left. */
export function recordMaterialUsage(
  workspace: Workspace,
  id: string,
  typed: string,
  order?: BrovikOrder,
): boolean {
  const used = numberIn(typed);
  if (!(used > 0)) return false;
  changeMaterial(workspace, id, ({ qty, usedQty, unit, usageHistory }) => {
    const now = Date.now();
    const usage: BrovikMaterialUsage = {
      id: `USE-${now}`,
      orderId: order?.id ?? null,
      orderNo: order?.serialNo ?? '',
      clientName: order?.clientName ?? '',
      qty: used,
      unit,
      createdAt: now,
    };
    return {
      qty: Math.max(0, qty - used),
      usedQty: usedQty + used,
      usageHistory: [usage, ...usageHistory],
    };
  });
  return true;
}

export const restockMaterial = (workspace: Workspace, id: string, quantity = 1): void =>
  changeMaterial(workspace, id, ({ qty }) => ({ qty: qty + quantity }));

export const removeInventoryMaterial = (workspace: Workspace, id: string): void =>
  inventory.change(workspace, ({ inventoryItems }) => ({
    inventoryItems: inventoryItems.filter((item) => item.id !== id),
  }));
