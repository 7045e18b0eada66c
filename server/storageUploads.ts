import { withSignal } from '@/base/async';
import { smallCopyOf, smallSide } from '@/contract/smallPictures';
import { copyPicture } from '@/platform/media/reducePicture';
import { sendFile } from '@/platform/network/fileUpload';
import type { FileToUpload } from '@/platform/network/fileUpload.types';
import { files } from '@/platform/storage/files';
import { ORVANTA_SUPABASE_PUBLISHABLE_KEY, ORVANTA_SUPABASE_URL, supabase } from './client';
import { type PieceUpload, pieceLength, uploadFailure, uploadInPieces } from './pieceUploads';
import { sessionToken } from './sessionToken';

/** In milliseconds. Large files may take long, but not stand still. */
const longestPause = 60_000;

const unknownType = 'application/octet-stream';

const typeByExtension = new Map([
  ['jpg', 'image/jpeg'],
  ['jpeg', 'image/jpeg'],
  ['png', 'image/png'],
  ['gif', 'image/gif'],
  ['mp4', 'video/mp4'],
  ['mov', 'video/quicktime'],
  ['m4a', 'audio/m4a'],
  ['mp3', 'audio/mpeg'],
  ['pdf', 'application/pdf'],
]);

function typeOfPath(path: string): string {
  const extension = path.slice(path.lastIndexOf('.') + 1) || 'jpg';
  return typeByExtension.get(extension.toLowerCase()) ?? unknownType;
}

const fileName = (path: string) => path.slice(path.lastIndexOf('/') + 1);

function headersFor(replaces: boolean): Record<string, string> {
  const session = sessionToken();
  return {
    apikey: ORVANTA_SUPABASE_PUBLISHABLE_KEY,
    Authorization: `Bearer ${ORVANTA_SUPABASE_PUBLISHABLE_KEY}`,
    // The server needs it to know the file's owner.
    ...(session && { 'x-orvanta-session': session }),
    'x-upsert': String(replaces),
  };
}

async function store(
  objectPath: string,
  file: FileToUpload,
  options: { replaces: boolean; failure: string } & UploadOptions,
): Promise<void> {
  const headers = headersFor(options.replaces);
  const path = objectPath.split('/').map(encodeURIComponent).join('/');
  const url = `${ORVANTA_SUPABASE_URL}/storage/v1/object/${path}`;
  const send = async (signal: AbortSignal, beginAnew: () => void) => {
    const onProgress = (share: number) => {
      beginAnew();
      options.onProgress?.(share);
    };
    const reply = await sendFile(url, file, { headers, onProgress, signal });
    const answer = await reply.text();
    if (!reply.ok) throw uploadFailure(options.failure, reply.status, answer);
    // A network that wants people to sign in takes everything, and shows its own page.
    if (!answer.startsWith('{')) throw new Error('Network request failed');
  };
  await withSignal(send, longestPause, 'Network request timed out', options.signal);
}

/** Sends a large file in pieces. False if it is small enough to go at once. */
async function storeInPieces(uri: string, upload: PieceUpload): Promise<boolean> {
  const opened = await files.open(uri);
  try {
    if (opened.size <= pieceLength) return false;
    await uploadInPieces(opened, upload);
    return true;
  } finally {
    opened.close();
  }
}

interface UploadOptions {
  onProgress?: (share: number) => void;
  /** Cancels the upload. */
  signal?: AbortSignal;
}

/** Stores a file of this phone, or replaces the one at the path, and returns its public address. */
export async function uploadFile(
  bucket: string,
  path: string,
  uri: string,
  mimeType?: string | null,
  /** With a resumption, a large file goes in pieces. */
  options: UploadOptions & Pick<PieceUpload, 'resumption'> = {},
): Promise<string> {
  const type = mimeType || typeOfPath(path);
  const upload = { ...options, headers: headersFor(true), bucket, path, type };
  if (!options.resumption || !(await storeInPieces(uri, upload))) {
    const file = { uri, name: fileName(path) || 'upload', type };
    const failure = 'Storage upload failed';
    await store(`${bucket}/${path}`, file, { ...options, replaces: true, failure });
  }
  return getPublicUrl(bucket, path);
}

/** The same for a picture, with a small copy for lists. */
export async function uploadPicture(
  bucket: string,
  path: string,
  uri: string,
  mimeType: string,
  options: UploadOptions = {},
): Promise<string> {
  const address = await uploadFile(bucket, path, uri, mimeType, options);
  try {
    const picture = { uri: files.sourceOf(uri), mime: mimeType };
    const small = await copyPicture(picture, { maxSide: smallSide, quality: 0.7, isJpeg: true });
    await uploadFile(bucket, smallCopyOf(path), small.uri, small.mime, { signal: options.signal });
    if (small.uri !== picture.uri) files.remove(small.uri);
  } catch (error) {
    // Lists load the picture itself then.
    console.warn('[Storage] a picture has no small copy', error);
  }
  return address;
}

/** Stores evidence that nobody replaces, not even its owner. Large files go in pieces. */
export async function uploadImmutableFile(
  bucket: string,
  path: string,
  uri: string,
  mimeType = unknownType,
  options: Pick<PieceUpload, 'onProgress' | 'resumption'> = {},
): Promise<{ bucket: string; path: string }> {
  if (!sessionToken()) {
    throw new Error('Orvanta session is required for immutable evidence upload');
  }
  const upload = { ...options, headers: headersFor(false), bucket, path, type: mimeType };
  if (!(await storeInPieces(uri, upload))) {
    const file = { uri, name: fileName(path) || 'evidence', type: mimeType };
    const failure = 'Immutable storage upload failed';
    await store(`${bucket}/${path}`, file, { ...options, replaces: false, failure });
  }
  return { bucket, path };
}

export const getPublicUrl = async (bucket: string, path: string): Promise<string> =>
  supabase.storage.from(bucket).getPublicUrl(path).data.publicUrl;

/** The server leaves those that somebody else has stored. */
export async function removeFiles(bucket: string, paths: string[]): Promise<void> {
  const { error } = await supabase.storage.from(bucket).remove(paths);
  if (error) throw error;
}

/** Whether a file of one's own has arrived: the answer to its upload may have been lost. */
export const hasArrived = (bucket: string, path: string): Promise<boolean> =>
  createSignedFileUrl(bucket, path, 60).then(Boolean, () => false);

/** An address that opens a private file for a while. */
export async function createSignedFileUrl(
  bucket: string,
  path: string,
  secondsValid = 900,
): Promise<string | null> {
  const { data, error } = await supabase.storage.from(bucket).createSignedUrl(path, secondsValid);
  if (error) throw error;
  return data.signedUrl || null;
}
