/** The length of an MP4 or QuickTime film in seconds, as its header says; 0 if it says nothing. */
export function secondsOfVideo(bytes: Uint8Array): number {
  const film = Buffer.from(bytes.buffer, bytes.byteOffset, bytes.length);
  const at = film.indexOf('mvhd', 0, 'latin1') + 4;
  if (at < 4 || at + 32 > film.length) return 0;
  // After the version, flags and two times. Version 1 has longer ones.
  const isLong = film[at] === 1;
  const scale = film.readUInt32BE(at + (isLong ? 20 : 12));
  const length = isLong ? Number(film.readBigUInt64BE(at + 24)) : film.readUInt32BE(at + 16);
  return scale ? length / scale : 0;
}
