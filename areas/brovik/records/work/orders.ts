/*
 * Reads, lists, saves and deletes orders, converting between stored rows and `BrovikOrder`. A
 * single map serves both directions: `mapFields` reads with it and `rowOf` writes with it, while
 * the payload holds what has no column. Saving ends in `upsertOrder`, which refuses a shortened
 * order and returns the order as the saved row has it. `changeBrovikOrder` adds the names of the
 * changed fields, for which it needs the order as it was read.
 */
import { type Fields, fieldsOf, textOf } from '@/base/fields';
import { changesSince } from '../mapping/changes';
import {
  Choice,
  filled,
  given,
  inExtras,
  mapFields,
  objectIn,
  type RecordOf,
  rowOf,
  sameNames,
} from '../mapping/choices';
import { findRow, listRows, removeRow, saveRow } from '../mapping/rows';
import { formatOrderDateMs, parseOrderDateToMs } from './orderDates';
import { wishFields } from './wish';

export const ordersTable = 'brovik_orders';
const table = ordersTable;

/**
 * The cast makes the derived field `number | null`. A bare null would give it a type that no
 * number fits.
 */
const noNumber = null as number | null;
/**
 * One array is the default of several fields, so nothing may be pushed into it.
 */
const list: Fields[] = [];

/** DD/MM/YYYY, or "". */
const day = (column: string, name: string) =>
  new Choice(
    (row, extras) => formatOrderDateMs(row[column], textOf(extras[name])),
    column,
    parseOrderDateToMs,
  );

/** What the client has paid. Some rows say it in one of the two columns only. */
const paid = new Choice((row, extras) =>
  Math.max(
    given('deposit_paid', '.depositPaid').number().find(row, extras),
    given('paid_amount', '.paidAmount').number().find(row, extras),
  ),
);

/** Of a garment of the market. */
const sale = {
  ...{ orderKind: null, marketAgreementId: null, marketListingId: null, fulfilmentStatus: null },
  ...{ deliveryAddress: '', deliveryFee: 0, dgcPercent: 0, dgcAmount: 0 },
};

/**
 * Plain names are columns, and names with a leading dot are looked up in the payload. The sequence
 * matters for `fabricImage`: it stands after the spread of `wishFields` to replace their entry
 * with one stored in `fabric_photo`. `depositPaid` and `paidAmount` read the larger of the two
 * amounts, so columns with 2000 and 5000 give 5000 for both, yet each is stored in its own column.
 * `dueDate` and `fittingDate` fall back on the payload's text when their column holds no time.
 */
const order = {
  id: filled('id', '.id').or(''),
  ...sameNames({
    ...{ serialNo: '', jobRef: null, jobRequestId: null, serviceRequestId: null },
    ...{ businessUid: '', clientId: '', clientUid: '', clientName: '', clientPhone: '' },
    ...{ title: 'Tailoring Order', description: '', deliveryMethod: null, priority: 'normal' },

    ...{ totalAmount: 0, grossAmount: 0, balance: 0, fabricCost: 0, currency: null },
    ...{ applyVat: false, vatEnabledForTransaction: false, vatPct: 0, vatAmount: 0 },
    ...{ fgcEnabled: false, fgcPercent: 0, fgcAmount: 0 },
    ...{ labourWithdrawalPercent: noNumber, fabricWithdrawalPercent: noNumber },
    ...{ transactionOrigin: null, negotiationStatus: null, proposalVersion: 0 },
    clientApprovedAt: null,

    ...{ status: 'pending', handoverStatus: 'production', packagingEvidenceId: null },
    ...{ paymentStatus: 'unpaid', financialStatus: null },
    ...{ piV2Id: null, refundedAmount: 0 },
    ...{ receiptEvidenceId: null, receiptConfirmedAt: null, source: 'brovik_order' },
    ...{ assignedTailorId: '', assignedTailorName: '', timeline: list, notifications: list },
  }),
  policySnapshot: objectIn('policy_snapshot', '.policySnapshot'),
  ...wishFields,
  fabricImage: wishFields.fabricImage.storedIn('fabric_photo'),
  subtotal: filled('subtotal', 'base_tailoring_amount', '.subtotal').number(),
  depositPaid: paid.storedIn('deposit_paid'),
  paidAmount: paid.storedIn('paid_amount'),
  vanticEnabled: given('orvanta_service_charge_enabled', '.vanticEnabled').flag(),
  vanticPercent: given('orvanta_service_charge_pct', '.vanticPercent').number(),
  vanticAmount: given('orvanta_service_charge_amount', '.vanticAmount').number(),
  disputeEligibilityExpiryTimestamp: filled('dispute_eligibility_expires_at'),
  returnEligibilityExpiryTimestamp: filled('return_eligibility_expires_at'),

  dueDate: day('due_date_ms', 'dueDate'),
  fittingDate: day('fitting_date_ms', 'fittingDate'),
  assignedAt: given<number>('assigned_at_ms', '.assignedAt'),
  deliveredAt: given<number>('delivered_at_ms', '.deliveredAt'),
  createdAt: given<number>('created_at_ms', '.createdAt'),
  updatedAt: given<number>('updated_at_ms', '.updatedAt'),
  /** When the server has stored it. Null for what this phone has changed since. */
  changedAt: filled('changed_at'),
  /** Without what only its own page shows. It is loaded whole before anybody changes it. */
  isShort: given('is_short').flag(),

  ...inExtras({
    ...{ businessName: '', clientPhoto: null, piNo: '' },
    ...{ labourAmount: noNumber, proposalHistory: list, proposalBy: null, proposalSentAt: null },
    /** When the client has asked for it, in milliseconds. */
    requestedAt: noNumber,
    ...{ acceptedAt: noNumber, openedAt: noNumber, completedAt: noNumber },
    dispatchHandoverAt: noNumber,
    ...{ productionNotes: list, assignmentHistory: list, cofraPayments: list },
    /** Where the pictures lie that the order has of its own. */
    ...{ fabricRelayUrl: null, styleRelayUrl: null },
    ...sale,
  }),
  marketListingSnapshot: objectIn('.marketListingSnapshot'),
};

/**
 * Follows from the map, so a field is added or given another type there.
 */
export type BrovikOrder = RecordOf<typeof order>;

/**
 * The payload goes in as the extras, where the map finds the names with a dot and the fields
 * listed under `inExtras`.
 */
export const brovikOrderFromRow = (row: Fields): BrovikOrder =>
  mapFields(order, row, fieldsOf(row.payload));

/**
 * Writes with the map that also reads. The function of the same name in orderRows.ts has a map of
 * its own, with other fallbacks, and makes up a missing id, so the two cannot be exchanged.
 */
export const brovikOrderToRow = (fields: Fields): Fields => rowOf(order, fields, 'payload');

/** What the server takes of the second state, if it was made from the first. */
export const changesOfOrder = (before: Fields | null, after: Fields): string[] =>
  changesSince([before], after, brovikOrderToRow, 'payload');

/**
 * Takes `isShort` and `changedAt` out of the fields, so neither reaches the row: one describes how
 * the order was loaded, the other is the server's to set. A short order lacks details, and saving
 * it could put defaults in their place, hence the error before anything is sent.
 */
export async function upsertOrder({ isShort, changedAt, ...fields }: Fields): Promise<BrovikOrder> {
  if (isShort) throw new Error('A part of an order must not replace the whole.');
  return brovikOrderFromRow(await saveRow(table, brovikOrderToRow(fields)));
}

/**
 * An id among the fields wins over the first argument: `('A1', { id: 'B2' })` saves B2, while
 * `('A1', { id: '' })` saves A1.
 */
export const upsertBrovikOrder = (id: string, fields: Fields = {}): Promise<BrovikOrder> =>
  upsertOrder({ ...fields, id: fields.id || id });

/** Takes back nothing that another phone has changed since the order was read. */
export const changeBrovikOrder = (
  before: BrovikOrder,
  changes: Partial<BrovikOrder>,
): Promise<BrovikOrder> => {
  // Merges the top level only, so a changed list has to be passed as a new, complete array. If a
  // caller alters a list inside `before` instead, both states share it and the comparison sees no
  // difference. A key that is present but undefined also overwrites the old value.
  const after = { ...before, ...changes };
  return upsertOrder({ ...after, changedFields: changesOfOrder(before, after) });
};

/**
 * Null if there is no order with this id.
 */
export async function getOrder(id: string): Promise<BrovikOrder | null> {
  const row = await findRow(table, { where: { id } });
  return row && brovikOrderFromRow(row);
}

/**
 * A row belongs to the list if any of the columns holds the id, so an order that names the person
 * in just one of them is found too. Where the limit cuts the list, the orders changed longest ago
 * are missing.
 */
async function listOrders(columns: string[], is: string, limit: number): Promise<BrovikOrder[]> {
  const rows = await listRows(table, { either: { columns, is }, newest: 'updated_at_ms', limit });
  return rows.map(brovikOrderFromRow);
}

export const listBrovikOrders = (ownerUid: string, limit = 500): Promise<BrovikOrder[]> =>
  listOrders(['business_uid', 'tailor_uid'], ownerUid, limit);

export const listOrdersForClient = (clientUid: string, limit = 200): Promise<BrovikOrder[]> =>
  listOrders(['client_uid', 'customer_uid'], clientUid, limit);

export async function deleteBrovikOrder(id: string): Promise<void> {
  // Stops a blank id before `removeRow` is called. Spaces around an id are dropped, so ' A1 '
  // removes A1.
  if (!id.trim()) throw new Error('Order ID is required');
  await removeRow(table, { id: id.trim() });
}
