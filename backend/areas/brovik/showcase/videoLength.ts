import type { Chunks } from '../../../hosted/uploads';

/** In bytes. The part of the header that says the length is shorter. */
const longestHeader = 40;

/** Hands a film on piece by piece, and tells its length on the way. */
export async function* withLength(film: Chunks, tell: (seconds: number) => void): Chunks {
  let end = Buffer.alloc(0);
  let seconds = 0;
  for await (const chunk of film) {
    if (!seconds) {
      // The header may lie in two pieces.
      const seen = Buffer.concat([end, chunk]);
      seconds = secondsOfVideo(seen);
      if (seconds) tell(seconds);
      end = seen.subarray(-longestHeader);
    }
    yield chunk;
  }
}

/** The length of an MP4 or QuickTime film in seconds, as its header says; 0 if it says nothing. */
function secondsOfVideo(bytes: Uint8Array): number {
  const film = Buffer.from(bytes.buffer, bytes.byteOffset, bytes.length);
  const at = film.indexOf('mvhd', 0, 'latin1') + 4;
  if (at < 4 || at + 32 > film.length) return 0;
  // After the version, flags and two times. Version 1 has longer ones.
  const isLong = film[at] === 1;
  const scale = film.readUInt32BE(at + (isLong ? 20 : 12));
  const length = isLong ? Number(film.readBigUInt64BE(at + 24)) : film.readUInt32BE(at + 16);
  return scale ? length / scale : 0;
}
