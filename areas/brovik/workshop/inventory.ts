import { TAILORING_API } from '@/config/tailoring';
import { amountIn } from '../records/money/formatAmount';
import type { BrovikInventoryItem, BrovikMaterialUsage } from '../records/work/inventory';
import type { BrovikOrder } from '../records/work/orders';
import { slice } from '../workspace/slices';
import type { Workspace } from '../workspace/workspace.types';

/** Whether all phones of the business have the same stock, from the service. Else each keeps its own. */
export const isStockShared = TAILORING_API.BM_INVENTORY_API_ENABLED;

/** The materials in the shop. */
export const inventory = slice(
  'inventory',
  () => ({
    /** The stock that only this phone knows. */
    inventoryItems: [] as BrovikInventoryItem[],
    /** The stock that the service keeps for all phones of the business. */
    sharedItems: [] as BrovikInventoryItem[],
    /** The ids of events that the service hasn't answered, by what they say: the same one again has the same id. */
    eventIds: {} as Readonly<Record<string, string>>,
  }),
  ['inventoryItems', 'eventIds'],
);

/** This phone has stock from before it was shared. Nobody knows yet whose it is. */
export const awaitsMigration = (inventoryItems: readonly BrovikInventoryItem[]): boolean =>
  isStockShared && inventoryItems.length > 0;

export const stockIn = ({
  inventoryItems,
  sharedItems,
}: ReturnType<typeof inventory.of>): readonly BrovikInventoryItem[] =>
  isStockShared && !awaitsMigration(inventoryItems) ? sharedItems : inventoryItems;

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

/** NaN unless it is a number of 0 or more. Both "12,500" and "3,5" mean what they say. */
export function numberIn(typed: string): number {
  const number = Number(typed.replace(/,(?=\d{3}(?!\d))/g, '').replace(',', '.'));
  return Number.isFinite(number) && number >= 0 ? number : Number.NaN;
}

/** Without what floating point adds: 2.3 less 1.1 is 1.2. */
export const exactly = (quantity: number): number => Math.round(quantity * 1000) / 1000;

export const isLow = ({ qty, reorderLevel }: BrovikInventoryItem): boolean => qty <= reorderLevel;

/** What was typed, or null if it makes no material. */
export function materialIn(form: MaterialForm) {
  const [name, qty] = [form.name.trim(), numberIn(form.qty)];
  const cost = amountIn(form.cost.trim() || '0');
  if (!name || Number.isNaN(qty) || cost === null) return null;
  return {
    name,
    category: form.category.trim() || 'Fabric',
    unit: form.unit.trim() || 'unit',
    qty,
    cost,
    reorderLevel: numberIn(form.reorderLevel) || 0,
  };
}

/** Returns whether what was typed makes a material. */
export function addInventoryMaterial(workspace: Workspace, form: MaterialForm): boolean {
  const material = materialIn(form);
  if (!material) return false;
  const now = Date.now();
  const added: BrovikInventoryItem = {
    id: `MAT-${now}`,
    ...material,
    usedQty: 0,
    usageHistory: [],
    createdAt: now,
    updatedAt: now,
    archivedAt: null,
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
      qty: Math.max(0, exactly(qty - used)),
      usedQty: exactly(usedQty + used),
      usageHistory: [usage, ...usageHistory],
    };
  });
  return true;
}

export const restockMaterial = (workspace: Workspace, id: string, quantity = 1): void =>
  changeMaterial(workspace, id, ({ qty }) => ({ qty: exactly(qty + quantity) }));

export const removeInventoryMaterial = (workspace: Workspace, id: string): void =>
  inventory.change(workspace, ({ inventoryItems }) => ({
    inventoryItems: inventoryItems.filter((item) => item.id !== id),
  }));
