/*
 * Submits portrait photographs for review and lists those of the signed-in person. A submission is
 * checked on the phone, uploaded under a new path and then announced to the server by that path,
 * in this order, as the procedure receives no picture itself.
 */
import { myPortraits, type PortraitReview, submitPortrait } from '@/contract/portraits';
import { randomUuid } from '@/platform/security/random';
import { files } from '@/platform/storage/files';
import { runProcedure } from '@/server/runProcedure';
import { uploadImmutableFile } from '@/server/storageUploads';

/**
 * Also the list of accepted types: one without an entry, such as image/gif, is refused.
 */
const extensions = new Map([
  ['image/jpeg', 'jpg'],
  ['image/png', 'png'],
  ['image/webp', 'webp'],
]);

/**
 * Both limits are allowed sizes: 1024 and 5,242,880 bytes pass, 1023 and 5,242,881 don't.
 */
const minBytes = 1024;
const maxBytes = 5 * 1024 * 1024;

/** Submits a photograph to the office for review. The public picture doesn't change yet. */
export async function submitVerifiedProfilePortrait(
  userId: string,
  uri: string,
  contentType: string,
): Promise<PortraitReview> {
  const type = contentType.toLowerCase();
  const extension = extensions.get(type);
  if (!extension) throw new Error('Select a JPEG, PNG or WEBP portrait photograph.');
  // The id becomes the folder in the path, so it may hold nothing but 36 hexadecimal digits and
  // hyphens. An empty id fails here too.
  if (!/^[\da-f-]{36}$/i.test(userId)) throw new Error('Sign in to submit a profile portrait.');
  const { length } = await files.read(uri);
  if (length < minBytes || length > maxBytes) {
    throw new Error('Portrait must be between 1 KiB and 5 MiB.');
  }
  // A random name gives each submission its own path, as an uploaded file isn't replaced.
  const path = `${userId}/${randomUuid()}.${extension}`;
  await uploadImmutableFile('quorel-pending', path, uri, type);
  const reply = await runProcedure(submitPortrait, {
    p_storage_path: path,
    p_content_type: type,
  });
  // Takes a single row as well as a list of rows. An empty list gives undefined and a null reply
  // gives null; both fail the check below.
  const review = [reply].flat()[0];
  if (!review?.portrait_id || review.status !== 'pending') {
    throw new Error('Portrait review submission was not confirmed.');
  }
  return review;
}

/** The person's portraits with the office's reviews, newest first. */
export async function getMyVerifiedProfilePortraits(): Promise<PortraitReview[]> {
  const rows = await runProcedure(myPortraits, {});
  return Array.isArray(rows) ? rows : [];
}
