import { breather, withSignal } from '@/base/async';
import { type Fields, fieldsOf } from '@/base/fields';
import { sendBytes } from '@/platform/network/byteUpload';
import type { OnProgress } from '../progress';

/** In bytes. Google takes multiples of 256 KiB, OneDrive of 320. */
const pieceSize = 4 * 320 * 1024;
/** In milliseconds, for a piece. */
const timeout = 60_000;
const failure = 'The backup could not be uploaded. The earlier one is still there.';

const escapeLetter = (letter: string) => `\\u${letter.charCodeAt(0).toString(16).padStart(4, '0')}`;

/** The same in ASCII, which has as many bytes as characters and can be cut anywhere. */
async function toAscii(json: string): Promise<string> {
  const breathe = breather();
  const written: string[] = [];
  for (let start = 0; start < json.length; start += 50_000) {
    await breathe();
    written.push(json.slice(start, start + 50_000).replace(/[\u0080-\uffff]/g, escapeLetter));
  }
  return written.join('');
}

/**
 * Uploads a file in pieces. It replaces an older one only when the last piece has arrived. Returns
 * what the cloud then says about it.
 */
export async function uploadJson(
  address: string,
  json: string,
  onProgress?: OnProgress,
): Promise<Fields> {
  const text = await toAscii(json);
  for (let start = 0; ; start += pieceSize) {
    onProgress?.('Uploading', start / text.length);
    const piece = text.slice(start, start + pieceSize);
    const end = start + piece.length;
    const isLast = end === text.length;
    const headers = {
      'Content-Type': 'application/json',
      'Content-Range': `bytes ${start}-${end - 1}/${text.length}`,
    };
    const send = async (signal: AbortSignal) => {
      const reply = await sendBytes(address, piece, { method: 'PUT', headers, signal });
      // Google answers 308 until the file is whole.
      if (!reply.ok && (isLast || reply.status !== 308)) throw new Error(failure);
      return isLast ? fieldsOf(JSON.parse(await reply.text())) : null;
    };
    const saved = await withSignal(send, timeout, failure);
    if (saved) return saved;
  }
}
