import type { Fields } from '@/base/fields';
import type { CatalogMediaType } from '@/contract/catalogMedia';
import { filled, mapFields, type RecordOf } from '../mapping/choices';

const medium = {
  mediaId: filled('mediaId', 'id').text(),
  /** Names the file to the server. */
  storageKey: filled('storageKey').text(),
  url: filled('url', 'uri').text(),
  type: filled('type').change((type): CatalogMediaType => (type === 'video' ? 'video' : 'image')),
  label: filled('label', 'caption').text(),
  sizeBytes: filled('sizeBytes').number(),
  /** 0 if unknown. */
  durationSeconds: filled('durationSeconds').number(),
};

/** A picture or a video of a finished work. */
export type CatalogMedia = RecordOf<typeof medium>;

export const catalogMediaOf = (stored: Fields): CatalogMedia => mapFields(medium, stored);
