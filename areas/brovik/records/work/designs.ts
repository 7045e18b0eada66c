import { type Fields, fieldsOf, isoTime, textOf, timeOf } from '@/base/fields';
import { sharedFileAddress } from '@/server/storageDownloads';
import {
  anyIn,
  fieldsEach,
  filled,
  inExtras,
  mapFields,
  type RecordOf,
  rowOf,
  sameNames,
} from '../mapping/choices';
import { listRows, saveRow } from '../mapping/rows';

/** Looks that people have tried on and kept. */
const table = 'brovik_tamsel_designs';

/** Pictures are `data:` addresses until they are on the server, which another phone may call otherwise. */
const picture = (...names: string[]) =>
  filled<unknown>(...names).change((address) => {
    const stored = textOf(address);
    return sharedFileAddress(stored) ?? (stored || null);
  });

/** In milliseconds. */
const time = (name: string, column: string) =>
  filled<unknown>(column, `.${name}`).change(timeOf).storedIn(column, isoTime);

const design = {
  id: filled('id').or(''),
  ...sameNames({ ownerUid: '', title: '', prompt: '', status: '', engine: '' }),
  generatedImage: picture('generated_image', '.generatedImage'),
  ...fieldsEach('designImage fabricImage bodyImage', (name) => picture(`.${name}`)),
  ...fieldsEach('createdAt updatedAt', time),
  analysisJson: anyIn('.analysisJson'),
  ...inExtras({
    ...{ analysisText: '', renderInstruction: '' },
    /** The folder of its pictures. */
    mediaBatch: '',
  }),
};

export type BrovikTamselDesign = RecordOf<typeof design>;

const designOf = (row: Fields): BrovikTamselDesign => mapFields(design, row, fieldsOf(row.payload));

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
  designOf(await saveRow(table, rowOf(design, { ...fields, id }, 'payload')));
