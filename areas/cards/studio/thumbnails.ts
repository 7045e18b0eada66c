import { toBase64 } from '@/base/bytes/base64';
import { cardSides } from '@/contract/cards/document';
import type { BcgCardRecord } from '@/contract/cards/records';
import { download } from '../service/cards';

const kept = new Map<string, Promise<string>>();

export const hasPictures = ({ design }: BcgCardRecord): boolean =>
  cardSides.some((side) => design.faces[side].elements.some(({ kind }) => kind === 'image'));

/** A card with pictures as one small file: the pictures themselves may be many times as large. */
export function fetchThumbnail({ id, version }: BcgCardRecord): Promise<string> {
  const name = `${id} ${version}`;
  let thumbnail = kept.get(name);
  if (!thumbnail) {
    thumbnail = download(id, 'png', 'front').then(
      (bytes) => `data:image/png;base64,${toBase64(bytes)}`,
    );
    kept.set(name, thumbnail);
    thumbnail.catch(() => kept.delete(name));
  }
  return thumbnail;
}
