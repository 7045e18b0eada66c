import { type Fields, fieldsOf, textOf } from '@/base/fields';
import { sharedPicture } from '@/server/storageDownloads';
import { changesSince } from '../mapping/changes';
import {
  anyIn,
  columnsEach,
  filled,
  given,
  isoNow,
  listIn,
  mapFields,
  type RecordOf,
} from '../mapping/choices';
import { findRow, listRows, removeRow, saveRow } from '../mapping/rows';
import { withAvatars } from './avatars';
import { isOwnClientPhoto, keepClientPhoto, sentClientPhoto } from './clientPhotos';
import type { MeasurementField, MeasurementUnit } from './measurements';

/** Each business's book of clients and colleagues. */
const table = 'brovik_contacts';

/** One measurement of a client. Older ones have a label and a value only. */
export interface BrovikMeasurementEntry extends Partial<MeasurementField> {
  label: string;
  /** As it was typed. */
  value: string;
  unit?: MeasurementUnit;
}

/** Photos that the business has taken are files of this phone. Those of connected clients are on the server. */
const photo = filled('photo')
  .or('')
  .change((address) => (isOwnClientPhoto(address) ? address : sharedPicture(address)));

/** Names with a dot are in the row's `metadata`. */
const client = {
  id: filled('id').or(''),
  fullName: filled('name').or(''),
  clientName: filled('name').or(''),
  phone: filled('phone').or(''),
  clientPhone: filled('phone').or(''),
  /** Only clients who use Orvanta have one. */
  clientUid: filled('uid').or(''),
  photoUri: photo,
  avatar: photo,
  image: photo,
  type: filled('contact_type').or('Client'),
  kind: filled('contact_type')
    .or('Client')
    .change((type) => type.toLowerCase()),
  measurements: listIn<BrovikMeasurementEntry | null>('measurements').change((entries) =>
    entries.filter((entry) => entry !== null),
  ),
  notes: filled('.notes').or(''),
  gender: filled('.gender').or(''),
  email: filled('.email').or(''),
  isVip: filled('.isVip').flag(),
  /** Of the phone number. */
  phoneCountryCode: filled('.phoneCountryCode').or(''),
  /** When the business has measured them last, in milliseconds. */
  measuredAt: filled('.measuredAt').number(),
  /** How they got into the book. */
  source: filled('source').or(''),
};

export type BrovikClient = RecordOf<typeof client>;

const clientOf = (row: Fields): BrovikClient => mapFields(client, row, fieldsOf(row.metadata));

const clientRow = {
  contact_type: filled('type', 'contact_type', 'kind'),
  name: filled('name', 'fullName', 'clientName', 'displayName'),
  phone: given('phone', 'clientPhone'),
  photo: filled('photo', 'photoUri', 'avatar'),
  uid: filled('uid', 'clientUid', 'sourceClientUid'),
  measurements: anyIn('measurements'),
  job_history: anyIn('jobHistory', 'job_history'),
  ...columnsEach('source sourceCardId shopId', filled),
  updated_at: isoNow,
};

/** The fields without a column of their own. */
const inMetadata = ['notes', 'gender', 'email', 'isVip', 'phoneCountryCode', 'measuredAt'];

const withoutMissing = (fields: Fields): Fields =>
  Object.fromEntries(
    Object.entries(fields).filter(([, value]) => value !== null && value !== undefined),
  );

const rowOf = (fields: Fields) => ({
  ...mapFields(clientRow, fields),
  metadata: withoutMissing({
    ...fieldsOf(fields.metadata),
    ...Object.fromEntries(inMetadata.map((name) => [name, fields[name]])),
  }),
});

/** The record with these changes. What is missing in them stays as it was. */
export function changedClient(
  stored: BrovikClient | undefined,
  id: string,
  changes: Fields,
): BrovikClient {
  const { metadata, ...columns } = rowOf(changes);
  const before = rowOf({ ...stored });
  return clientOf({
    ...before,
    ...withoutMissing(columns),
    id,
    metadata: { ...before.metadata, ...metadata },
  });
}

/** What the server takes of the second state, if it was made from the first. */
export const changesOfClient = (before: BrovikClient | null, after: Fields): string[] =>
  changesSince([before], after, rowOf, 'metadata');

export async function listBrovikClients(tailorUid: string, limit = 200): Promise<BrovikClient[]> {
  const where = { tailor_uid: tailorUid };
  const rows = await listRows(table, { where, newest: 'updated_at', limit });
  const clients: BrovikClient[] = [];
  for (const row of rows) {
    const kept = await keepClientPhoto(textOf(row.id), textOf(row.photo));
    clients.push(clientOf({ ...row, photo: kept }));
  }
  return withAvatars(
    clients,
    ({ clientUid }) => clientUid,
    (avatar) => ({ photoUri: avatar, avatar, image: avatar }),
  );
}

export async function findBrovikClient(
  tailorUid: string,
  id: string,
): Promise<BrovikClient | null> {
  const row = await findRow(table, { where: { tailor_uid: tailorUid, id } });
  return row && clientOf(row);
}

/** Adds a client, or changes the given fields of one. Returns the row. */
export async function upsertBrovikClient(
  tailorUid: string,
  id: string,
  { changedFields, ...fields }: Fields = {},
): Promise<Fields | null> {
  if (!tailorUid || !id) return null;
  const { metadata, ...columns } = rowOf(fields);
  const names = Array.isArray(changedFields) ? [...changedFields, 'updated_at'] : undefined;
  // The photo may be large, so it only goes along if it has changed.
  const isPhotoSent = !names || names.includes('photo') || names.includes('id');
  const row = {
    ...columns,
    photo: (isPhotoSent && columns.photo && (await sentClientPhoto(columns.photo))) || null,
    metadata: names ? { ...metadata, changedFields: names } : metadata,
  };
  // Two businesses may have the same client.
  return saveRow(table, { ...row, id, tailor_uid: tailorUid }, 'tailor_uid,id');
}

/** The id that a client who uses Orvanta has in the book, whichever way they got there. */
export const linkedClientId = (tailorUid: string, clientUid: string): string =>
  `${tailorUid}_${clientUid}`;

export const deleteBrovikClient = (tailorUid: string, id: string): Promise<void> =>
  removeRow(table, { id, tailor_uid: tailorUid });
