import { fromBase64 as decode, toBase64 } from '@/base/bytes/base64';
import { BCG_ID_PATTERN } from '@/contract/cards/document';
import * as paths from '@/contract/cards/paths';
import {
  type AssetKind,
  assetKindHeader,
  imageTypes,
  mostImageBytes,
} from '@/contract/cards/records';
import { pngOf } from '@/platform/media/pngPicture';
import { files } from '@/platform/storage/files';
import { askCards } from './transport';

export { toBase64 };

const isImageType = (type: string) => imageTypes.some((known) => known === type);

/** The server draws cards as well, and doesn't read WebP. */
async function readPlain(uri: string, type: string) {
  if (type !== 'image/webp') return { bytes: await files.read(uri), type };
  const png = await pngOf(uri);
  try {
    return { bytes: await files.read(png), type: 'image/png' };
  } finally {
    if (png !== uri) files.remove(png);
  }
}

/** Stores a picture of the phone with a card, and returns the id that designs name it by. */
export async function upload(
  cardId: string,
  uri: string,
  type: string,
  kind: AssetKind = 'logo',
): Promise<string> {
  if (!isImageType(type)) throw new Error('Only PNG, JPEG and WebP are supported');
  const picture = await readPlain(uri, type).catch(() => {
    throw new Error('Selected image could not be read');
  });
  const { bytes } = picture;
  if (bytes.length > mostImageBytes) throw new Error('Image must be below 10 MiB');
  const headers = { [assetKindHeader]: kind };
  const { asset } = await askCards(paths.storeAsset, {}, { file: picture, headers });
  await askCards(paths.attachAsset, { id: cardId, assetId: asset.id, purpose: kind });
  return asset.id;
}

/** A stored picture as an address that drawings can hold. */
export async function imageDataUri(assetId: string): Promise<string> {
  if (!BCG_ID_PATTERN.test(assetId)) throw new Error('Invalid image reference');
  const { bytes, type } = await askCards(paths.asset, { id: assetId });
  if (!isImageType(type)) throw new Error('Unsupported image data');
  if (bytes.length > mostImageBytes) throw new Error('Image exceeds preview limits');
  return `data:${type};base64,${toBase64(bytes)}`;
}

/** The colours of a logo. */
export const assetPalette = (id: string) => askCards(paths.assetPalette, { id });

/** The bytes of a PNG that a drawing was captured as. */
export function fromBase64(text: string): Uint8Array {
  const characters = String(text ?? '').replace(/^data:image\/png;base64,/, '');
  const isValid = characters.length % 4 === 0 && /^[A-Za-z\d+/]+={0,2}$/.test(characters);
  if (!isValid) throw new Error('Invalid PNG image encoding');
  return decode(characters);
}
