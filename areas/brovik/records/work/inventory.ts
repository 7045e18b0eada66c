/*
 * Reads the stock of one business through the record service and sends changes to it. Every row
 * that comes back has its owner checked before it is mapped to an item. One bad row makes the
 * whole call throw, so a caller gets a complete result or an error and no partial list.
 */
import { type Fields, fieldsOf } from '@/base/fields';
import { recordPath, type stockActions } from '@/contract/tailoringRecords';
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
  /** Null while the material is in use. */
  archivedAt: given<unknown>('archived_at_ms').change((time) =>
    time === null ? null : Number(time),
  ),
};

export type BrovikInventoryItem = RecordOf<typeof item>;

/** The server takes each event once, however often it is sent. */
export interface BrovikStockAction extends Fields {
  id: string;
  /**
   * Has to stay the same when an action is sent again, as a new one would count as another event.
   */
  eventId: string;
  action: (typeof stockActions)[number];
  data: Fields;
}

const kind = 'BM_INVENTORY_API_ENABLED';

/**
 * The owner is compared on the raw row because the mapped item no longer carries `owner_uid`.
 */
function brovikInventoryItemFromRow(owner: string, row: unknown): BrovikInventoryItem {
  const fields = fieldsOf(row);
  if (fields.owner_uid !== owner || typeof fields.id !== 'string') {
    throw new Error('Inventory response ownership mismatch.');
  }
  return mapFields(item, fields);
}

export async function listOwnInventory(owner: string): Promise<BrovikInventoryItem[]> {
  const rows = await askService(kind, recordPath('GET inventory'), {});
  // `items` is false if the response is no array. An empty array passes, so a business without
  // stock gets an empty list.
  const items = Array.isArray(rows) && rows.map((row) => brovikInventoryItemFromRow(owner, row));
  if (!items || items.some(({ archivedAt }) => archivedAt !== null)) {
    throw new Error('Invalid inventory response.');
  }
  return items;
}

export async function applyOwnInventoryAction(
  owner: string,
  action: BrovikStockAction,
): Promise<BrovikInventoryItem> {
  const row = await askService(kind, recordPath('POST inventory-action'), action);
  const changed = brovikInventoryItemFromRow(owner, row);
  // The action has been sent by now, so this error does not mean that the stock is unchanged.
  if (changed.id !== action.id) throw new Error('Stock response identifier mismatch.');
  return changed;
}
