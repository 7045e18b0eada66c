/*
 * Packs samples from -1 to 1 into 16-bit PCM behind a 44-byte header.
 */
import { Buffer } from 'node:buffer';

/** A mono WAV file with 16-bit samples. */
export function waveFile(samples, rate) {
  const file = Buffer.alloc(44 + samples.length * 2);
  file.write('RIFF', 0);
  // Counts what follows this field, hence without the first 8 bytes.
  file.writeUInt32LE(file.length - 8, 4);
  file.write('WAVEfmt ', 8);
  file.writeUInt32LE(16, 16);
  file.writeUInt16LE(1, 20);
  file.writeUInt16LE(1, 22);
  file.writeUInt32LE(rate, 24);
  file.writeUInt32LE(rate * 2, 28);
  file.writeUInt16LE(2, 32);
  file.writeUInt16LE(16, 34);
  file.write('data', 36);
  file.writeUInt32LE(samples.length * 2, 40);
  samples.forEach((value, index) => {
    // 0.35 becomes 11468; a value like 1.1 overflows 16 bits and throws.
    file.writeInt16LE(Math.round(value * 32_767), 44 + index * 2);
  });
  return file;
}
