/*
 * Translates the catalog's media policy between what is stored, in bytes and lists, and the texts
 * of a form. `limits` and `typeLists` describe the fields, and both directions walk through them,
 * so a field added there is converted both ways. `textsOf` fills the form and `policyOf` reads it
 * back, giving null if a number can't be read.
 */
import type { CatalogPolicy } from '@/contract/catalogPolicy';

const megabyte = 2 ** 20;
const gigabyte = 2 ** 30;

/** The limits as people type them. Bytes are shown in larger units. */
export const limits = [
  { id: 'storageBytes', label: 'Catalog Storage (GB)', placeholder: 'e.g. 5', unit: gigabyte },
  { id: 'maxPicturesPerEntry', label: 'Maximum Pictures / Entry', placeholder: 'e.g. 10', unit: 1 },
  { id: 'maxVideosPerEntry', label: 'Maximum Videos / Entry', placeholder: 'e.g. 5', unit: 1 },
  {
    id: 'maxPictureBytes',
    label: 'Maximum Picture Size (MB)',
    placeholder: 'e.g. 8',
    unit: megabyte,
  },
  {
    id: 'maxVideoBytes',
    label: 'Maximum Video Size (MB)',
    placeholder: 'e.g. 100',
    unit: megabyte,
  },
  {
    id: 'maxVideoDurationSeconds',
    label: 'Maximum Video Duration (seconds)',
    placeholder: 'e.g. 120',
    unit: 1,
  },
] as const;

export const typeLists = [
  {
    id: 'allowedImageMimeTypes',
    label: 'ALLOWED IMAGE MIME TYPES',
    initial: 'image/jpeg,image/png,image/webp',
  },
  {
    id: 'allowedVideoMimeTypes',
    label: 'ALLOWED VIDEO MIME TYPES',
    initial: 'video/mp4,video/quicktime',
  },
] as const;

/** The policy as the texts of its fields. */
export type PolicyTexts = Record<keyof CatalogPolicy, string>;

/**
 * Missing, zero and negative limits all show as an empty text. 1,610,612,736 bytes of storage show
 * as '1.5'.
 */
export function textsOf(policy: Partial<CatalogPolicy>): PolicyTexts {
  const numbers = limits.map(({ id, unit }) => {
    const value = Number(policy[id] ?? 0);
    return [id, value > 0 ? String(value / unit) : ''];
  });
  // Only a missing list gets the initial types. An empty one joins to '' and stays that way, since
  // `??` doesn't replace an empty text.
  const lists = typeLists.map(({ id, initial }) => [id, policy[id]?.join(',') ?? initial]);
  return Object.fromEntries([...numbers, ...lists]);
}

/** Null for a text that isn't a number. An empty one forbids. */
export function limitOf(text: string, unit: number): number | null {
  // Gives 0 for an empty or blank text and NaN for one like '1.2.3'.
  const value = Number(text);
  if (!Number.isFinite(value)) return null;
  // Counts and seconds are cut to whole numbers, sizes are rounded to whole bytes, and negative
  // input becomes 0.
  return Math.max(0, unit === 1 ? Math.trunc(value) : Math.round(value * unit));
}

/** Null if a limit can't be read. */
export function policyOf(texts: PolicyTexts): CatalogPolicy | null {
  const numbers = limits.map(({ id, unit }) => [id, limitOf(texts[id], unit)]);
  if (numbers.some(([, value]) => value === null)) return null;
  // Blank parts are dropped, so ' image/png , ,image/jpeg' gives two types and an empty text gives
  // an empty list.
  const lists = typeLists.map(({ id }) => [
    id,
    texts[id]
      .split(',')
      .map((type) => type.trim())
      .filter(Boolean),
  ]);
  return Object.fromEntries([...numbers, ...lists]);
}
