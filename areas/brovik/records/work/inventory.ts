import { type Fields, fieldsOf } from '@/base/fields';
import { recordPath } from '@/contract/tailoringRecords';
import { fieldsEach, filled, given, listIn, mapFields, type RecordOf } from '../mapping/choices';
import { askService } from '../mapping/recordService';

export interface BrovikMaterialUsage {
  id: string;
  orderId: string | null;
  orderNo: string;
  clientName: string;
  qty: number;
  unit: string;
  createdAt: number;
}

const number = (_name: string, column: string) => given(column).number();

const item = {
  ...fieldsEach('id name category unit', (name) => filled(name).or('')),
  ...fieldsEach('qty usedQty reorderLevel', number),
  /** Of one unit, in naira. */
  cost: given('cost').number(),
  /** The newest first. */
  usageHistory: listIn<BrovikMaterialUsage>('usage_history'),
  createdAt: given('created_at_ms').number(),
  updatedAt: given('updated_at_ms').number(),
};

export type BrovikInventoryItem = RecordOf<typeof item>;

/** The server takes each event once, however often it is sent. */
export interface BrovikStockAction extends Fields {
  id: string;
  eventId: string;
  action: 'create' | 'use' | 'restock' | 'archive';
  data: Fields;
}

/*
 * Stock that all phones of a business share. The server has nothing of this yet, so the switch is off in every
 * build, and the workshop keeps its stock on the phone.
 */

const kind = 'BM_INVENTORY_API_ENABLED';

export const listOwnInventory = async (): Promise<BrovikInventoryItem[]> => {
  const rows = (await askService(kind, recordPath('GET inventory'), {})) as Fields[];
  return rows.map((row) => mapFields(item, row));
};

export const applyOwnInventoryAction = async (
  action: BrovikStockAction,
): Promise<BrovikInventoryItem> =>
  mapFields(item, fieldsOf(await askService(kind, recordPath('POST inventory-action'), action)));
