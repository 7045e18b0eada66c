/*
 * Reads the shared lists of garments and fabrics and turns each stored row into a typed record.
 * Two maps say which column feeds which field, and the garment map starts from the whole fabric
 * map, so a change to the latter reaches both kinds. The record types follow from the maps. Each
 * list function builds its filter, has `listRows` sort and limit the rows, and passes them one by
 * one through `mapFields`.
 */
import { type Fields, fieldsOf } from '@/base/fields';
import { libraryAddress } from '@/server/storageDownloads';
import { anyIn, filled, listIn, mapFields, type RecordOf } from '../mapping/choices';
import { listRows } from '../mapping/rows';

/** The garments and fabrics that everybody picks from. */
const garments = 'brovik_global_garments';
const fabrics = 'brovik_global_fabrics';

/**
 * Turns every entry into trimmed text and drops what is left empty: `[' lace ', null, 7, ' ']`
 * becomes `['lace', '7']`.
 */
const texts = (column: string) =>
  listIn<unknown>(column).change((found) =>
    found.map((text) => String(text ?? '').trim()).filter(Boolean),
  );

const fabric = {
  id: filled('id').text(),
  name: filled('name').text(),
  slug: filled('slug').text(),
  aliases: texts('aliases'),
  searchTerms: texts('search_terms'),
  status: filled('status').or('active').text(),
  sortOrder: filled('sort_order').number(),
  metadata: anyIn('metadata').change(fieldsOf),
  createdAt: filled('created_at'),
  updatedAt: filled('updated_at'),
};

const garment = {
  ...fabric,
  description: filled('description').text(),
  category: filled('category').text(),
  gender: filled('gender').text(),
  region: filled('region').text(),
  country: filled('country').text(),
  culture: filled('culture').text(),
  countries: texts('countries'),
  cultures: texts('cultures'),
  tags: texts('tags'),
  imageUri: filled('image_uri').change((address) => libraryAddress(address ?? '')),
};

export type BrovikGlobalFabric = RecordOf<typeof fabric>;
export type BrovikGlobalGarment = RecordOf<typeof garment>;

interface LibraryOptions {
  /** "" for entries of every status. */
  status?: string;
  limit?: number;
}

const sorted = ['sort_order', 'name'];

/**
 * An empty status leaves the condition out altogether. Callers must pass "" themselves for that,
 * since an omitted status becomes 'active'.
 */
const withStatus = (status: string): Fields => (status ? { status } : {});

export async function listGlobalGarments({
  status = 'active',
  limit = 1000,
}: LibraryOptions = {}): Promise<BrovikGlobalGarment[]> {
  const rows = await listRows(garments, { where: withStatus(status), sorted, limit });
  return rows.map((row) => mapFields(garment, row));
}

export async function listGlobalFabrics({
  status = 'active',
  limit = 1000,
}: LibraryOptions = {}): Promise<BrovikGlobalFabric[]> {
  const rows = await listRows(fabrics, { where: withStatus(status), sorted, limit });
  return rows.map((row) => mapFields(fabric, row));
}
