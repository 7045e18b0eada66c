import type { PickedImage } from '@/platform/media/imageLibrary';
import { randomUuid } from '@/platform/security/random';
import { files } from '@/platform/storage/files';
import { draftFolder } from './storedKeys';

/**
 * Takes over a picture or a video for as long as something is being written with it: the phone may delete
 * what was picked at any time. Pass it to `removeDraftFiles` when it was sent or is no longer wanted.
 */
export async function keepDraftFile<Picked extends PickedImage>(picked: Picked): Promise<Picked> {
  const extension = picked.mime.split('/')[1]?.replace('jpeg', 'jpg') ?? 'jpg';
  const place = draftFolder.addressOf(`${randomUuid()}.${extension}`);
  return { ...picked, uri: await files.keep(picked.uri, place) };
}

export function removeDraftFiles(kept: readonly { uri: string }[]): void {
  for (const { uri } of kept) files.remove(uri);
}
