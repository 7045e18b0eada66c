import type { Fields } from '@/base/fields';
import { filled, mapFields } from '../mapping/choices';
import { listRows, saveRow } from '../mapping/rows';

/** Looks that people have tried on and kept. */
const table = 'brovik_tamsel_designs';

export interface BrovikTamselDesign extends Fields {
  id: string;
  owner_uid: string;
  payload: Fields;
}

const timeOrNow = (name: string) =>
  filled(name)
    .time()
    .change((time) => time ?? new Date().toISOString());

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

export const listBrovikTamselDesigns = async (ownerUid: string, limit = 200) =>
  (await listRows(table, {
    where: { owner_uid: ownerUid },
    newest: 'updated_at',
    limit,
  })) as BrovikTamselDesign[];

/** The design must name its owner: nobody would find it otherwise. */
export const upsertBrovikTamselDesign = async (id: string, design: Fields) =>
  (await saveRow(table, {
    ...mapFields(designRow, design),
    id,
    payload: design,
  })) as BrovikTamselDesign;
