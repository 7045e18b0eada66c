import { fromBase64, toBase64 } from '@/base/bytes/base64';
import { files } from '@/platform/storage/files';
import { sharedPicture } from '@/server/storageDownloads';
import { clientPhotoFolder } from '../../storedKeys';

const dataAddress = /^data:image\/([a-z]+);base64,/;

const isKept = (photo: string): boolean => photo.startsWith(clientPhotoFolder.addressOf(''));

export const isOwnClientPhoto = (photo: string): boolean =>
  isKept(photo) || dataAddress.test(photo);

/**
 * The photo of a client whom the business has written down is text in its row. This phone has it in a file,
 * whose address takes its place. Whatever else a row names must be on our server.
 */
export async function keepClientPhoto(clientId: string, photo: string): Promise<string> {
  const [start, type] = dataAddress.exec(photo) ?? [];
  if (!start || !type) return sharedPicture(photo);
  // The middle of a compressed picture is another one with each change.
  const sample = photo.slice(photo.length / 2, photo.length / 2 + 40);
  const name = `${clientId}-${photo.length}-${sample}`.replace(/[^\w-]/g, '_');
  const address = clientPhotoFolder.addressOf(`${name}.${type}`);
  if (!files.isReadable(address)) {
    await files.store(address, fromBase64(photo.slice(start.length)), `image/${type}`);
  }
  return address;
}

/** What stands in the row. "" if the phone has lost the file: then the row keeps what it has. */
export async function sentClientPhoto(photo: string): Promise<string> {
  if (!isKept(photo)) return photo;
  if (!files.isReadable(photo)) return '';
  const type = photo.slice(photo.lastIndexOf('.') + 1);
  return `data:image/${type};base64,${toBase64(await files.read(photo))}`;
}

/** Deletes those that no client has any more. */
export function dropClientPhotos(before: readonly string[], now: readonly string[]): void {
  const shown = new Set(now);
  for (const photo of before) if (isKept(photo) && !shown.has(photo)) files.remove(photo);
}
