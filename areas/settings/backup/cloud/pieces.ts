/*
 * Moves a backup as bytes to or from a cloud, one piece after the other, each with its own time
 * limit. An upload ends with what the cloud says about the finished file, a download with one
 * array of the announced size. Progress is reported after each piece, and a piece that fails ends
 * the whole transfer.
 */
import { withSignal } from '@/base/async';
import { type Fields, fieldsOf } from '@/base/fields';
import { putBytes } from '@/platform/network/byteUpload';
import type { OnProgress } from '../progress';

/** In bytes. Google takes multiples of 256 KiB, OneDrive of 320. */
const pieceSize = 4 * 320 * 1024;
/** In milliseconds, for a piece. */
const timeout = 60_000;

/**
 * The file replaces an older one only when its last piece has arrived. Returns what the cloud then
 * says about it.
 */
export async function uploadInPieces(
  address: string,
  bytes: Uint8Array,
  onProgress?: OnProgress,
): Promise<Fields> {
  const failure = 'The backup could not be uploaded. The earlier one is still there.';
  onProgress?.('Uploading', 0);
  for (let start = 0; start < bytes.length; start += pieceSize) {
    // A view of the same memory, so the backup is not copied.
    const piece = bytes.subarray(start, start + pieceSize);
    const end = start + piece.length;
    // The last position is inclusive, hence the minus one. For 3,000,000 bytes the pieces are
    // 0-1310719, 1310720-2621439 and 2621440-2999999.
    const headers = { 'Content-Range': `bytes ${start}-${end - 1}/${bytes.length}` };
    const isWhole = end === bytes.length;
    const send = async (signal: AbortSignal) => {
      const upload = { headers, bytes: piece, onProgress: () => {}, signal };
      const reply = await putBytes(address, upload);
      // Google answers 308 until the file is whole.
      if (!reply.ok && (isWhole || reply.status !== 308)) throw new Error(failure);
      // Only the last reply describes the file. Null for the others keeps the loop going.
      return isWhole ? fieldsOf(JSON.parse(await reply.text())) : null;
    };
    const saved = await withSignal(send, timeout, failure);
    onProgress?.('Uploading', end / bytes.length);
    if (saved) return saved;
  }
  // Empty input ends up here, since the loop then sends nothing.
  throw new Error(failure);
}

export interface RemoteFile {
  address: string;
  headers?: Record<string, string>;
  size: number;
}

export async function downloadInPieces(
  { address, headers, size }: RemoteFile,
  onProgress?: OnProgress,
): Promise<Uint8Array> {
  const failure = 'The backup could not be downloaded. Try again.';
  // Reserved in full before the first request, so the size must be known. A size of 0 gives an
  // empty array without any request.
  const bytes = new Uint8Array(size);
  onProgress?.('Downloading', 0);
  for (let start = 0; start < size; start += pieceSize) {
    const end = Math.min(start + pieceSize, size);
    const range = { Range: `bytes=${start}-${end - 1}` };
    const load = async (signal: AbortSignal) => {
      const response = await fetch(address, { headers: { ...headers, ...range }, signal });
      if (!response.ok) throw new Error(failure);
      return new Uint8Array(await response.arrayBuffer());
    };
    const piece = await withSignal(load, timeout, failure);
    // A server that ignores the range sends the whole file with a status that is also ok. The
    // length gives that away, as it does a piece cut short.
    if (piece.length !== end - start) throw new Error(failure);
    bytes.set(piece, start);
    onProgress?.('Downloading', end / size);
  }
  return bytes;
}
