import { withSignal } from '@/base/async';
import { toBase64 } from '@/base/bytes/base64';
import { toUtf8 } from '@/base/bytes/utf8';
import { sendBytes } from '@/platform/network/byteUpload';
import type { OpenFile } from '@/platform/storage/files.types';
import { ORVANTA_SUPABASE_URL } from './client';
import { ServerRefusal } from './requestErrors';

/** In bytes. The storage takes no other length, but for the last piece. */
export const pieceLength = 6 * 1024 * 1024;

/** Before each look whether the line is back. In milliseconds. */
const pauses = [1000, 5000];
const longestPause = 60_000;

/** An upload that goes on after a break, also in a later call. */
interface Resumption {
  /** Where it was begun, or "". */
  address: string;
  keep: (address: string) => void;
}

export interface PieceUpload {
  headers: Record<string, string>;
  bucket: string;
  path: string;
  type: string;
  resumption?: Resumption;
  onProgress?: (share: number) => void;
  /** Cancels the upload. */
  signal?: AbortSignal;
}

const protocol = { 'tus-resumable': '1.0.0' };

/** Says by its status whether another try may help. */
export const uploadFailure = (failure: string, status: number, answer = ''): ServerRefusal =>
  // Without a code, the server counts as failing.
  new ServerRefusal(
    [`${failure} (${status})`, answer].filter(Boolean).join(': '),
    status < 500 ? String(status) : '',
    status,
  );

const failureOf = (status: number) => uploadFailure('Storage upload failed', status);

/** These are small: after so long a time, no answer comes any more. */
const ask = (url: string, init: RequestInit) =>
  withSignal(
    (signal) => fetch(url, { ...init, signal }),
    longestPause,
    'Network request timed out',
  );

/**
 * How much has arrived, in bytes, by an answer of the storage. A network that wants people to sign in
 * answers in its place, and has stored nothing.
 */
function offsetIn({ headers }: { headers: Pick<Headers, 'get'> }): number {
  const offset = headers.get('upload-offset');
  if (!offset) throw new Error('Network request failed');
  return Number(offset);
}

async function begin(size: number, upload: PieceUpload): Promise<string> {
  const { headers, bucket, path, type } = upload;
  const about = { bucketName: bucket, objectName: path, contentType: type, cacheControl: '3600' };
  const metadata = Object.entries(about).map(
    ([name, value]) => `${name} ${toBase64(toUtf8(value))}`,
  );
  const url = `${ORVANTA_SUPABASE_URL}/storage/v1/upload/resumable`;
  const reply = await ask(url, {
    method: 'POST',
    headers: {
      ...{ ...headers, ...protocol, 'upload-length': String(size) },
      'upload-metadata': metadata.join(','),
    },
  });
  const address = reply.headers.get('location');
  if (!reply.ok) throw failureOf(reply.status);
  if (!address) throw new Error('Network request failed');
  return new URL(address, url).href;
}

/** How much has arrived, in bytes. Null if the storage doesn't know the upload any more. */
async function arrivedOf(address: string, headers: Record<string, string>): Promise<number | null> {
  const reply = await ask(address, { method: 'HEAD', headers: { ...headers, ...protocol } });
  if (reply.ok) return offsetIn(reply);
  if (reply.status >= 500) throw failureOf(reply.status);
  return null;
}

/** Returns how much has arrived since. */
async function sendPiece(
  address: string,
  piece: Uint8Array,
  offset: number,
  { headers, onProgress, signal: caller }: PieceUpload,
  size: number,
): Promise<number> {
  const type = { 'content-type': 'application/offset+octet-stream' };
  const reply = await withSignal(
    (signal, beginAnew) =>
      sendBytes(address, piece, {
        method: 'PATCH',
        headers: { ...headers, ...protocol, ...type, 'upload-offset': String(offset) },
        onProgress(share) {
          beginAnew();
          onProgress?.((offset + share * piece.length) / size);
        },
        signal,
      }),
    longestPause,
    'Network request timed out',
    caller,
  );
  if (!reply.ok) throw failureOf(reply.status);
  return offsetIn(reply);
}

/** Sends a large file so that a break costs no more than the piece that was on its way. */
export async function uploadInPieces(file: OpenFile, upload: PieceUpload): Promise<void> {
  const { headers, resumption } = upload;
  const known = resumption?.address;
  const arrived = known ? await arrivedOf(known, headers) : null;
  const address = known && arrived !== null ? known : await begin(file.size, upload);
  resumption?.keep(address);
  let offset = arrived ?? 0;
  let failures = 0;
  while (offset < file.size) {
    const piece = await file.read(offset, pieceLength);
    try {
      offset = await sendPiece(address, piece, offset, upload, file.size);
      failures = 0;
    } catch (error) {
      // A part of the piece may have arrived, or only its answer was lost.
      let now: number | null | undefined;
      while (now === undefined) {
        const wait = pauses[failures];
        if (!wait || upload.signal?.aborted) throw error;
        failures += 1;
        await new Promise((resolve) => setTimeout(resolve, wait));
        now = await arrivedOf(address, headers).catch(() => undefined);
      }
      if (now === null) throw error;
      offset = now;
    }
  }
}
