import { sha256Hex } from '@/base/bytes/digest';
import { files } from '@/platform/storage/files';
import { downloadSharedFile, sharedFileAddress } from '@/server/storageDownloads';
import type { RichImageAttributes } from '../document/records';
import { pictureFolder } from '../storedKeys';
import { decryptRichMediaBytes, type MediaKey, overhead } from './mediaFile';

/** As large as a picture can be when it is encrypted. */
const largestPicture = 15_728_640;

type Picture = Pick<
  RichImageAttributes,
  'src' | 'mediaUrl' | 'mediaId' | 'storagePath' | 'mimeType' | 'encrypted'
>;

const addressOf = ({ mediaUrl, src }: Picture) => mediaUrl || src;

const extensionOf = (mimeType: string) =>
  ['png', 'webp', 'gif', 'heic'].find((kind) => mimeType.toLowerCase().includes(kind)) ?? 'jpg';

/** Where the phone keeps a picture once it has decrypted it. */
function placeOf(picture: Picture): string {
  const id = (picture.mediaId || picture.storagePath || '').replace(/[^\w.-]/g, '_').slice(-160);
  // Two senders may give their pictures the same id.
  const digest = sha256Hex(addressOf(picture)).slice(0, 16);
  return pictureFolder.addressOf(`${id}-${digest}.${extensionOf(picture.mimeType)}`);
}

/** The pictures that were decrypted since the app began, by their place: the addresses that show them. */
const richMediaCache = new Map<string, string>();
const opening = new Map<string, Promise<string>>();

/** What shows a picture without any waiting, if there is such a thing. */
export function richPictureAtHand(picture: Picture): string | undefined {
  if (picture.encrypted) return richMediaCache.get(placeOf(picture));
  return sharedFileAddress(addressOf(picture)) ?? undefined;
}

/** Keeps a picture that this phone has encrypted itself: its writer never downloads it. */
export async function rememberRichMediaPreview(picture: Picture, bytes: Uint8Array): Promise<void> {
  const place = placeOf(picture);
  richMediaCache.set(place, await files.write(place, bytes, picture.mimeType));
}

/** Deletes this phone's decrypted copy. */
export function forgetRichPicture(picture: Picture): void {
  const place = placeOf(picture);
  files.remove(richMediaCache.get(place) ?? place);
  richMediaCache.delete(place);
}

/**
 * The address that shows a picture, after it was downloaded and decrypted where need be. The keys
 * are tried in their order. Fails where none fits, and for pictures that are not on the server.
 */
export async function openRichPicture(
  picture: Picture,
  keysOf: () => Promise<MediaKey[]>,
): Promise<string> {
  const atHand = richPictureAtHand(picture);
  if (atHand) return atHand;
  if (!picture.encrypted) throw new Error('The picture is not on the server');
  const place = placeOf(picture);
  const running = opening.get(place) ?? decryptRichMediaFile(picture, place, keysOf);
  opening.set(place, running);
  try {
    const address = await running;
    richMediaCache.set(place, address);
    return address;
  } finally {
    opening.delete(place);
  }
}

async function decryptRichMediaFile(
  picture: Picture,
  place: string,
  keysOf: () => Promise<MediaKey[]>,
) {
  if (files.isReadable(place)) return place;
  const [file, keys] = await Promise.all([
    downloadSharedFile(addressOf(picture), largestPicture + overhead),
    keysOf(),
  ]);
  let failure: unknown = new Error('The key of the picture is missing');
  for (const key of keys) {
    try {
      const bytes = await decryptRichMediaBytes(file, key);
      return await files.write(place, bytes, picture.mimeType);
    } catch (error) {
      failure = error;
    }
  }
  throw failure;
}
