import { withSignal } from '@/base/async';
import { putBytes } from '@/platform/network/byteUpload';
import type { OnProgress } from '../progress';

/** In bytes. Google takes multiples of 256 KiB, OneDrive of 320. */
const pieceSize = 4 * 320 * 1024;
/** In milliseconds, for a piece. */
const timeout = 60_000;

/** The file replaces an older one only when its last piece has arrived. */
export async function uploadInPieces(
  address: string,
  bytes: Uint8Array,
  onProgress?: OnProgress,
): Promise<void> {
  const failure = 'The backup could not be uploaded. The earlier one is still there.';
  onProgress?.('Uploading', 0);
  for (let start = 0; start < bytes.length; start += pieceSize) {
    const piece = bytes.subarray(start, start + pieceSize);
    const end = start + piece.length;
    const headers = { 'Content-Range': `bytes ${start}-${end - 1}/${bytes.length}` };
    const { ok, status } = await withSignal(
      (signal) => putBytes(address, { headers, bytes: piece, onProgress: () => {}, signal }),
      timeout,
      failure,
    );
    // Google answers 308 until the file is whole.
    if (!ok && (status !== 308 || end === bytes.length)) throw new Error(failure);
    onProgress?.('Uploading', end / bytes.length);
  }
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
    if (piece.length !== end - start) throw new Error(failure);
    bytes.set(piece, start);
    onProgress?.('Downloading', end / size);
  }
  return bytes;
}
