import { toBase64 } from '@/base/bytes/base64';
import { cardSides } from '@/contract/cards/document';
import type { BcgCardRecord } from '@/contract/cards/records';
import { download } from '../service/cards';

/** By the card's id, with the version that each shows. */
const kept = new Map<string, { version: number; picture: Promise<string> }>();

export const hasPictures = ({ design }: BcgCardRecord): boolean =>
  cardSides.some((side) => design.faces[side].elements.some(({ kind }) => kind === 'image'));

/** A card with pictures as one small file: the pictures themselves may be many times as large. */
export function fetchThumbnail({ id, version }: BcgCardRecord): Promise<string> {
  const known = kept.get(id);
  if (known?.version === version) return known.picture;
  const picture = download(id, 'png', 'front').then(
    (bytes) => `data:image/png;base64,${toBase64(bytes)}`,
  );
  kept.set(id, { version, picture });
  picture.catch(() => kept.delete(id));
  return picture;
}
