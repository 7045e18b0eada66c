import { type Fields, fieldsOf, isoTime, textOf } from '@/base/fields';
import { sharedFileAddress } from '@/server/storageDownloads';
import { anyIn, fieldsEach, filled, mapFields, type RecordOf } from '../mapping/choices';
import { listRows, saveRow } from '../mapping/rows';

/** Looks that people have tried on and kept. */
const table = 'brovik_tamsel_designs';

const text = (name: string) => filled(`.${name}`, name).or('');

/** Pictures are `data:` addresses until they are on the server, which another phone may call otherwise. */
const picture = (...names: string[]) =>
  filled<unknown>(...names).change((address) => {
    const stored = textOf(address);
    return sharedFileAddress(stored) ?? (stored || null);
  });

const design = {
  id: text('id'),
  ...fieldsEach('ownerUid userUid', (name) => filled('owner_uid', `.${name}`).or('')),
  ...fieldsEach('title prompt status engine', text),
  ...fieldsEach('analysisText renderInstruction', text),
  analysisJson: anyIn('.analysisJson'),
  generatedImage: picture('.generatedImage', 'generated_image'),
  ...fieldsEach('designImage fabricImage bodyImage', (name) => picture(`.${name}`)),
  /** The folder of its pictures. */
  mediaBatch: text('mediaBatch'),
  /** In milliseconds. */
  ...fieldsEach('createdAt updatedAt', (name) => filled(`.${name}`).number()),
};

const stored = { supabaseId: filled('id'), supabaseUpdatedAt: filled('updated_at') };

/** One that the server hasn't got yet has no row. */
export type BrovikTamselDesign = RecordOf<typeof design> & Partial<RecordOf<typeof stored>>;

const designOf = (row: Fields): BrovikTamselDesign =>
  mapFields({ ...design, ...stored }, row, fieldsOf(row.payload));

const timeOrNow = (name: string) => filled(name).change((time) => isoTime(time ?? Date.now()));

const designRow = {
  owner_uid: filled('ownerUid', 'userUid', 'clientUid'),
  title: filled('title').or('TAMSEL2M Design'),
  status: filled('status').or('saved'),
  engine: filled('engine'),
  prompt: filled('prompt').or(''),
  generated_image: filled('generatedImage'),
  created_at: timeOrNow('createdAt'),
  updated_at: timeOrNow('updatedAt'),
};

export async function listBrovikTamselDesigns(
  ownerUid: string,
  limit = 200,
): Promise<BrovikTamselDesign[]> {
  const where = { owner_uid: ownerUid };
  return (await listRows(table, { where, newest: 'updated_at', limit })).map(designOf);
}

/** The design must name its owner: nobody would find it otherwise. */
export const upsertBrovikTamselDesign = async (
  id: string,
  fields: Partial<BrovikTamselDesign>,
): Promise<BrovikTamselDesign> =>
  designOf(await saveRow(table, { ...mapFields(designRow, fields), id, payload: fields }));
