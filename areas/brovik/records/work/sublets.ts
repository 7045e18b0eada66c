/*
 * Reads and writes the rows kept about a sublet: the sublet itself, its progress entries, its
 * audit events and its notifications. Each kind of row has a field map, and both the record type
 * and the row reader are derived from it, so a field added to a map reaches both. The list
 * functions clean or check the id, cap the limit and pass the rows through the map. The two writes
 * return no record, so a caller who wants the new state has to read it again.
 */
import { PlainFailure } from '@/base/failure';
import type { Fields } from '@/base/fields';
import { requireCanonicalUuid } from '../mapping/canonicalUuid';
import { filled, given, mapFields, type RecordOf, sameNames } from '../mapping/choices';
import { addRowOnce, changeRow, listRows } from '../mapping/rows';
import { subletTerms } from './subletOffers';

/** Work that another business does. The server makes a sublet of each accepted offer. */
const subletsTable = 'brovik_sublets';
const subletProgressTable = 'brovik_sublet_progress';
const auditTable = 'brovik_sublet_audit_events';
const noticesTable = 'brovik_sublet_notifications';

/**
 * The terms are spread in from the offers' module, so a change to them there changes this record
 * and its type too. For `clientFinancialsSeparate`, just a stored false gives false: null, or any
 * other value, becomes true.
 */
const sublet = {
  ...sameNames({
    id: '',
    offerId: '',
    ...subletTerms,
    productionAttachmentsSnapshot: [] as Fields[],
    agreedAmount: 0,
    completionDate: '',
    acceptedRound: 0,
    acceptedByUid: '',
    acceptedAt: null,
    status: 'accepted',
    vantic: 0,
    fgc: 0,
    orvantaSubletFee: 0,
    automaticVat: 0,
    awaitingHandoverAt: null,
    materialsReceivedAt: null,
    inProgressAt: null,
    readyForReturnAt: null,
    returnedAt: null,
    approvedAt: null,
    completedAt: null,
    /** While it was under way. */
    parentCancelledAt: null,
    lastStatusChangedByUid: '',
    createdAt: null,
    updatedAt: null,
  }),
  clientFinancialsSeparate: given<unknown>('client_financials_separate').change(
    (isSeparate) => isSeparate !== false,
  ),
};

export type BrovikSublet = RecordOf<typeof sublet>;
export const subletOf = (row: Fields): BrovikSublet => mapFields(sublet, row);

const progressEntry = sameNames({
  id: '',
  subletId: '',
  authorBusinessUid: '',
  statusSnapshot: '',
  note: '',
  photoUrl: '',
  photoStoragePath: '',
  createdAt: null,
});

export type BrovikSubletProgressEntry = RecordOf<typeof progressEntry>;
const progressEntryOf = (row: Fields): BrovikSubletProgressEntry => mapFields(progressEntry, row);

/**
 * A null `amount` stays null, so that an event without a sum can be told from one with a sum of 0.
 * Anything else goes through `Number`: the text '1500.50' becomes 1500.5.
 */
const auditEvent = {
  ...sameNames({
    id: '',
    eventType: '',
    entityType: '',
    entityId: '',
    b2bRelationshipId: '',
    subletOfferId: '',
    subletId: '',
    parentOrderId: '',
    partyAUid: '',
    partyBUid: '',
    actorBusinessUid: '',
    fromStatus: '',
    toStatus: '',
    details: {} as Fields,
    occurredAt: null,
  }),
  amount: given('amount').change((amount) => (amount === null ? null : Number(amount))),
};

export type BrovikSubletAuditEvent = RecordOf<typeof auditEvent>;

/**
 * `createdAt` becomes a number of milliseconds. A row without a time gets the moment of reading,
 * so its value differs from one load to the next.
 */
const notice = {
  ...sameNames({
    id: '',
    title: 'Sublet Notification',
    message: '',
    recipientBusinessUid: '',
    senderBusinessUid: '',
    b2bRelationshipId: '',
    subletId: '',
    parentOrderId: '',
    action: { screen: 'sublet', section: 'incoming' } as Fields,
    priority: 'normal',
    readAt: null,
    resolvedAt: null,
  }),
  type: filled('notification_type').or('sublet_notification'),
  offerId: filled('sublet_offer_id').or(''),
  read: filled('read_at').flag(),
  createdAt: filled('created_at').change((time) => (time ? Date.parse(time) : Date.now())),
};

export type BrovikSubletNotification = RecordOf<typeof notice> & { source: string };

/**
 * `source` isn't a column: it is added after the mapping, with the same value for every row.
 */
export const fromSubletNotificationRow = (row: Fields): BrovikSubletNotification => ({
  ...mapFields(notice, row),
  source: 'brovik_sublet_notification',
});

export async function listSubletsForBusiness(
  businessUid: string,
  limit = 200,
): Promise<BrovikSublet[]> {
  // The business may be on either side of the sublet, so both columns are searched. The id is
  // checked while the query is being built: if the check throws, nothing is read. A limit of 1000
  // is cut to 500, and the default of 200 stays as it is.
  const rows = await listRows(subletsTable, {
    either: {
      columns: ['origin_business_uid', 'receiving_business_uid'],
      is: requireCanonicalUuid(businessUid, 'businessUid'),
    },
    newest: 'updated_at',
    limit: Math.min(limit, 500),
  });
  return rows.map(subletOf);
}

/** Oldest first. */
export async function listSubletProgress(
  subletId: string,
  limit = 200,
): Promise<BrovikSubletProgressEntry[]> {
  const rows = await listRows(subletProgressTable, {
    where: { sublet_id: subletId.trim() },
    sorted: ['created_at'],
    limit: Math.min(limit, 500),
  });
  return rows.map(progressEntryOf);
}

/** Oldest first. */
export async function listSubletAuditForSublet(
  subletId: string,
  limit = 300,
): Promise<BrovikSubletAuditEvent[]> {
  // The cap is higher here than in the other lists: 1000 rows instead of 500.
  const rows = await listRows(auditTable, {
    where: { sublet_id: subletId.trim() },
    sorted: ['occurred_at'],
    limit: Math.min(limit, 1000),
  });
  return rows.map((row) => mapFields(auditEvent, row));
}

export async function listSubletNotificationsForBusiness(
  businessUid: string,
  limit = 200,
): Promise<BrovikSubletNotification[]> {
  const rows = await listRows(noticesTable, {
    where: { recipient_business_uid: requireCanonicalUuid(businessUid, 'businessUid') },
    newest: 'created_at',
    limit: Math.min(limit, 500),
  });
  return rows.map(fromSubletNotificationRow);
}

/** The server takes only the next step, and only from the side whose step it is. */
export async function advanceSubletWorkflow(id: string, status: string): Promise<void> {
  // Just the status is sent. Times such as `returnedAt` aren't set from here.
  const row = await changeRow(subletsTable, { id }, { status });
  if (!row) throw new PlainFailure('Sublet not found.');
}

export async function addSubletProgress(
  entry: Omit<BrovikSubletProgressEntry, 'createdAt'>,
): Promise<void> {
  const note = entry.note.trim();
  // The note is trimmed before this check, so one made of spaces counts as none: without a photo
  // it is refused, and with a photo the entry is stored with a null note.
  if (!note && !entry.photoUrl) throw new PlainFailure('Add a progress note or photo.');
  // The id comes from the caller, so a repeated call with the same entry carries the same id.
  // Empty texts are stored as null, but an empty status becomes 'accepted', which is also the
  // default in the sublet's own map.
  await addRowOnce(subletProgressTable, {
    id: entry.id,
    sublet_id: entry.subletId,
    author_business_uid: entry.authorBusinessUid,
    status_snapshot: entry.statusSnapshot || 'accepted',
    note: note || null,
    photo_url: entry.photoUrl || null,
    photo_storage_path: entry.photoStoragePath || null,
  });
}
