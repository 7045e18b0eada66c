/*
 * Rows of the catalogue table become works for the app and works become rows again, with all
 * fields kept in the row's `metadata` and a few repeated as columns. Reading maps each row and
 * then filters by status or by what clients may see. Saving and removing take one of two ways:
 * private or hidden works without media go through the API service, which gets the revision that
 * the phone last saw, and the others are written to the table directly, with the names of the
 * changed fields.
 */
import { type Fields, fieldsOf, isFields, isoTime, timeOf } from '@/base/fields';
import { TAILORING_API } from '@/config/tailoring';
import { recordPath } from '@/contract/tailoringRecords';
import { changesSince } from '../mapping/changes';
import {
  Choice,
  fieldsEach,
  filled,
  given,
  listIn,
  mapFields,
  type RecordOf,
} from '../mapping/choices';
import { askService, requireRows } from '../mapping/recordService';
import { changeRow, findRow, listRows, saveRow } from '../mapping/rows';

/** Finished works that businesses show. */
const table = 'brovik_catalog';

/**
 * A name with a dot is looked up in the metadata, one without in the row's columns. The metadata's
 * time comes first here, and a time that can't be read becomes null.
 */
const milliseconds = (name: string, column: string) =>
  filled<unknown>(`.${name}`, column).change((time) => timeOf(time) || null);

const texts = (name: string) => filled(`.${name}`).or('');

/**
 * The type is set after the spread, so the list that an entry is in decides, whatever type the
 * entry itself names.
 */
const mediaIn = (name: string, type: string) =>
  listIn(`.${name}`).change((media) => media.map((each): Fields => ({ ...each, type })));
const [images, videos] = [mediaIn('images', 'image'), mediaIn('videos', 'video')];

const id = filled('id', '.id').or('');
const title = filled('title', '.title', '.jobTitle');
const description = filled('description', '.description', '.notes').or('');
const price = given('price', '.price', '.amount').number();
const image = filled('image', '.image', '.imageUri').or('');

/**
 * Several names share one value, so that readers of any of them see the same. Fallbacks can
 * differ: without a title, `title` is `Catalog Item` but `jobTitle` is `Completed Work`. A `media`
 * list counts even if it is empty, and then the older lists aren't read. `serverRevision` is the
 * `updated_at` column unconverted, because the service gets it back as the expected version.
 */
const item = {
  id,
  catalogItemId: id,
  itemId: id,
  ...fieldsEach('businessUid tailorUid ownerUid', () => filled('tailor_uid', '.tailorUid').or('')),
  title: title.or('Catalog Item'),
  jobTitle: title.or('Completed Work'),
  name: title.or('Catalog Item'),
  description,
  notes: description,
  category: filled('.category', '.garmentType').or(''),
  garmentType: filled('.garmentType', '.category').or(''),
  price,
  amount: price,
  currency: filled('.currency').or(''),
  image,
  imageUri: image,
  photoUri: image,
  catalogImageUri: image,
  /** Older works have a list for pictures and another one for videos. */
  media: new Choice((row, extras) =>
    Array.isArray(extras.media)
      ? extras.media.filter(isFields)
      : [...images.find(row, extras), ...videos.find(row, extras)],
  ),
  fabricType: filled('.fabricType', '.fabric', '.material').or(''),
  globalFabricId: filled('.globalFabricId', '.global_fabric_id').or(''),
  relatedOrderId: filled('.relatedOrderId', '.ratingOrderId').or(''),
  ...fieldsEach('catalogKind completionDate jobSource relatedOrderNo', texts),
  ...fieldsEach('clientConsent visibility verificationReadiness', texts),
  tags: listIn<string>('tags', '.tags'),
  status: filled('.status').or('active'),
  source: filled('.source').or('brovik_catalog'),
  createdAt: milliseconds('createdAt', 'created_at'),
  updatedAt: milliseconds('updatedAt', 'updated_at'),
  serverRevision: filled('updated_at'),
};

export type BrovikCatalogItem = RecordOf<typeof item>;

function brovikCatalogItemFromRow(row: Fields): BrovikCatalogItem {
  const extras = fieldsOf(row.metadata);
  // Metadata that `item` doesn't name stays in the work; where both have a name, the mapped value
  // wins.
  return { ...extras, ...mapFields(item, row, extras) };
}

const itemRow = {
  tailor_uid: filled('tailorUid', 'businessUid', 'ownerUid'),
  title: filled('title', 'jobTitle', 'name').or('Catalog Item'),
  description: filled('description', 'notes').or(''),
  image: filled('image', 'imageUri', 'photoUri', 'catalogImageUri').or(''),
  price: filled('price', 'amount').number(),
  tags: listIn<string>('tags'),
};

/**
 * The reverse of `brovikCatalogItemFromRow`. Fields without a column survive only through the
 * metadata.
 */
function brovikCatalogItemToRow(fields: Fields): Fields {
  const row = mapFields(itemRow, fields);
  const owner = row.tailor_uid ?? '';
  // `catalogItemId` goes before the other ids. Without any, owner `u1` at 1700000000000 gives
  // `CAT-u1-1700000000000`.
  const id = String(
    fields.catalogItemId ||
      fields.itemId ||
      fields.id ||
      `CAT-${owner || 'BUSINESS'}-${Date.now()}`,
  );
  // The defaults follow the spread, so they also replace empty values. An `updatedAt` that the
  // caller passes is kept; only without one does the current time count.
  const metadata = {
    ...fields,
    id,
    catalogItemId: fields.catalogItemId || id,
    itemId: fields.itemId || id,
    tailorUid: owner,
    businessUid: fields.businessUid || owner,
    ownerUid: fields.ownerUid || owner,
    status: fields.status || 'active',
    source: fields.source || 'brovik_catalog',
    createdAt: timeOf(fields.createdAt) || Date.now(),
    updatedAt: timeOf(fields.updatedAt) || Date.now(),
  };
  // The column is taken from the metadata's time, so the two agree.
  return { ...row, id, metadata, updated_at: isoTime(metadata.updatedAt) };
}

const upsertCatalogItem = async (fields: Fields): Promise<BrovikCatalogItem> =>
  brovikCatalogItemFromRow(await saveRow(table, brovikCatalogItemToRow(fields)));

/**
 * An id within the fields wins over the argument.
 */
export const upsertBrovikCatalogItem = (id: string, fields: Fields = {}) =>
  upsertCatalogItem({ ...fields, id: fields.id || id, itemId: fields.itemId || id });

/** Newest first, without deleted ones. */
export async function listBrovikCatalog(
  businessUid: string,
  limit = 500,
): Promise<BrovikCatalogItem[]> {
  const where = { tailor_uid: businessUid };
  const rows = await listRows(table, { where, newest: 'updated_at', limit });
  // The limit counts deleted rows too: of 500 rows with 20 deleted, 480 works come back.
  return rows.map(brovikCatalogItemFromRow).filter(({ status }) => status !== 'deleted');
}

/**
 * Unlike the list, this also finds a work that is marked as deleted.
 */
async function findCatalogWork(id: string): Promise<BrovikCatalogItem | null> {
  const row = await findRow(table, { where: { id } });
  return row && brovikCatalogItemFromRow(row);
}

/**
 * All four must hold. A work that lacks its kind, visibility or consent has an empty text there
 * and stays out, while a missing status has already become `active`.
 */
const isShownToClients = ({
  status,
  catalogKind,
  visibility,
  clientConsent,
}: BrovikCatalogItem): boolean =>
  status.toLowerCase() === 'active' &&
  catalogKind === 'completed_work_portfolio' &&
  visibility.toLowerCase() === 'client_visible' &&
  clientConsent.toLowerCase() === 'allowed';

/** The works that their clients allowed to be shown. The server gives others no more than these. */
export const listClientVisibleBrovikCatalog = async (
  businessUid: string,
  limit = 500,
): Promise<BrovikCatalogItem[]> =>
  (await listBrovikCatalog(businessUid, limit)).filter(isShownToClients);

const kind = 'BM_CATALOGUE_API_ENABLED';

const isPrivate = ({ visibility }: Fields) => visibility === 'private' || visibility === 'hidden';

/**
 * `flat` lets a single value, a list and a missing field go through the same check. An empty list
 * or one of empty entries is no media.
 */
const catalogueHasMedia = (work: Fields): boolean =>
  ['image', 'imageUri', 'photoUri', 'catalogImageUri'].some((name) => work[name]) ||
  ['media', 'images', 'videos'].some((name) => [work[name]].flat().some(Boolean));

/** Works without files: for these, the API service notices what other phones have changed meanwhile. */
const isKeptByService = (...versions: Fields[]): boolean =>
  TAILORING_API[kind] && !versions.some(catalogueHasMedia);

/** Returns the work's row as the service has stored it. */
async function askForWork(
  operation: 'POST catalogue-save' | 'POST catalogue-archive',
  { tailorUid }: Fields,
  request: Fields,
): Promise<Fields> {
  const row = fieldsOf(await askService(kind, recordPath(operation), request));
  // The answer is checked against the id and owner that were asked for before anyone uses it as
  // the stored work.
  requireRows(kind, [row], { where: { id: request.id, tailor_uid: tailorUid } });
  return row;
}

/**
 * Without a revision the service couldn't compare versions, so this stops before anything is sent.
 */
function versionOf({ serverRevision }: BrovikCatalogItem, purpose: string): unknown {
  if (serverRevision) return serverRevision;
  throw new Error(`Reload the catalogue before ${purpose} this entry.`);
}

/** Before it was saved now: as it is stored, and as it was sent if no answer came. */
interface EarlierWork {
  /**
   * Null for a new work.
   */
  opened: BrovikCatalogItem | null;
  sent: Fields | null;
}

/** Saves a work. Of one that is there already, only what was changed since then counts. */
export async function saveCatalogWork(
  id: string,
  work: Fields,
  { opened, sent }: EarlierWork,
): Promise<BrovikCatalogItem> {
  // The opened version counts too: a work whose last picture was just taken out is still written
  // directly.
  if (!isPrivate(work) || !isKeptByService(work, opened ?? {})) {
    const earlier = [opened, ...(sent ? [sent] : [])];
    // Both sides are compared as rows. The names travel in the metadata, as
    // `brovikCatalogItemToRow` copies all fields there.
    const names = changesSince(earlier, work, brovikCatalogItemToRow, 'metadata');
    // The status tells the server that the work is thought to be there still.
    return upsertBrovikCatalogItem(id, { ...work, changedFields: [...names, 'status'] });
  }
  const arrived = sent && (await findCatalogWork(id));
  // An unanswered save may have been stored all the same. If the stored work has the `updatedAt`
  // that was sent, it is this phone's own, and its newer revision is the one to expect. With any
  // other time, the opened revision stays, so that a change from another phone is noticed.
  const stored = arrived && arrived.updatedAt === sent.updatedAt ? arrived : opened;
  const expectedUpdatedAt = stored && versionOf(stored, 'editing');
  // The argument follows the spread and so decides the id. For a new work, the expected version is
  // null.
  const request = { ...work, id, expectedUpdatedAt };
  return brovikCatalogItemFromRow(await askForWork('POST catalogue-save', work, request));
}

/** It stays on the server, marked as deleted. */
export async function deleteCatalogWork(work: BrovikCatalogItem): Promise<void> {
  if (!isKeptByService(work)) {
    await deleteBrovikCatalogItem(work.id);
    return;
  }
  const expectedUpdatedAt = versionOf(work, 'removing');
  await askForWork('POST catalogue-archive', work, { id: work.id, expectedUpdatedAt });
}

/** The row stays, marked as deleted. Returns whether there was one. */
export async function deleteBrovikCatalogItem(id: string): Promise<boolean> {
  const row = await findRow(table, { where: { id } });
  if (!row) return false;
  const now = Date.now();
  // The metadata is replaced as a whole, so the old one is read first and spread here; otherwise
  // the work's other fields would be lost.
  const metadata = {
    ...fieldsOf(row.metadata),
    status: 'deleted',
    deletedAt: now,
    updatedAt: now,
  };
  // Null means that no row was changed, for instance because it went away after the lookup.
  return (await changeRow(table, { id }, { metadata, updated_at: isoTime(now) })) !== null;
}
