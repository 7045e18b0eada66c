/*
 * Keeps one record for each picture handed over and notes when it arrived. A record is saved under
 * its bucket and path, found again by request or order, and stamped by its id. Fields go in with
 * the app's names and come back with the names of the columns.
 */
import type { Fields } from '@/base/fields';
import { columnsEach, filled, given, isoNow, mapFields } from '../mapping/choices';
import { changeRow, listRows, saveRow } from '../mapping/rows';

/** Pictures on their way to the other side, whose phone fetches each once. */
const table = 'brovik_relay_attachments';

export type RelayAttachmentType = 'fabric_image' | 'style_image' | 'garment_image';

/**
 * Rows are returned as they are stored, without a map, hence the column names. The casts below
 * only inform the type checker.
 */
export interface BrovikRelayAttachment extends Fields {
  id: string;
  request_id: string | null;
  order_id: string | null;
  attachment_type: RelayAttachmentType;
  storage_bucket: string;
  storage_path: string;
  original_name: string | null;
  delivered_at: string | null;
  media_saved_at: string | null;
}

interface SentAttachment {
  requestId?: string;
  orderId?: string;
  attachmentType: RelayAttachmentType;
  storageBucket: string;
  storagePath: string;
  originalName?: string;
  mimeType?: string;
  sizeBytes?: number;
  senderUid: string;
  receiverUid: string;
}

/**
 * `delivered_at` and `media_saved_at` are left out on purpose: a repeated save can keep them only
 * because this row does not mention them.
 */
const attachmentRow = {
  ...columnsEach('requestId orderId attachmentType storageBucket storagePath', (name) =>
    filled(name),
  ),
  ...columnsEach('originalName mimeType senderUid receiverUid', (name) => filled(name)),
  size_bytes: given('sizeBytes'),
  updated_at: isoNow,
};

/** The same file again replaces its record, but for the times at which it arrived. */
export const upsertBrovikRelayAttachment = async (attachment: SentAttachment) =>
  (await saveRow(
    table,
    mapFields(attachmentRow, { ...attachment }),
    'storage_bucket,storage_path',
  )) as BrovikRelayAttachment;

/**
 * In order of creation, and no more than 500.
 */
const listAttachments = async (where: Fields) =>
  (await listRows(table, {
    where,
    sorted: ['created_at'],
    limit: 500,
  })) as BrovikRelayAttachment[];

export const listBrovikRelayAttachmentsForRequest = (requestId: string) =>
  listAttachments({ request_id: requestId });

export const listBrovikRelayAttachmentsForOrder = (orderId: string) =>
  listAttachments({ order_id: orderId });

/**
 * Makes one marking function for each column. The time is taken inside the inner function, so it
 * is that of the call and not of loading the module. Marking a record again replaces the earlier
 * time.
 */
const stamp = (column: string) => async (id: string) =>
  (await changeRow(table, { id }, { [column]: new Date().toISOString() })) as BrovikRelayAttachment;

export const markBrovikRelayAttachmentDelivered = stamp('delivered_at');
export const markBrovikRelayAttachmentMediaSaved = stamp('media_saved_at');
