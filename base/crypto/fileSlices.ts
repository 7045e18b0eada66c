import { openAes } from '@/platform/security/aes';
import type { FileChange } from '@/platform/storage/files.types';
import { fromBase64 } from '../bytes/base64';

/** In bytes: short enough to be encrypted between two frames. */
const sliceLength = 1_048_576;
const tagLength = 16;

/** Each file has a key of its own, so counting the slices is enough. A file that was cut doesn't open. */
function nonceOf(index: number, isLast: boolean): Uint8Array {
  const nonce = new Uint8Array(12);
  new DataView(nonce.buffer).setUint32(0, index);
  nonce[4] = isLast ? 1 : 0;
  return nonce;
}

export async function fileSealing(key: string): Promise<FileChange> {
  const { seal } = await openAes(fromBase64(key));
  return { sliceLength, change: (slice, ...place) => seal(slice, nonceOf(...place)) };
}

export async function fileOpening(key: string): Promise<FileChange> {
  const { open } = await openAes(fromBase64(key));
  return {
    sliceLength: sliceLength + tagLength,
    change: (slice, ...place) => open(slice, nonceOf(...place)),
  };
}
