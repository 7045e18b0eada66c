/*
 * Gives each listed value under both of its names, whichever name the message used.
 * normalizeMessage spreads the result into a row's metadata.
 */
import { type Fields, firstOf } from '@/base/fields';

/** Values that are stored under two names, for all clients. Further names are only read. */
const spellings: [string, string, ...string[]][] = [
  ['encryptedText', 'encrypted_text'],
  ['replyTo', 'reply_to'],
  ['mediaUrl', 'media_url'],
  ['imageUrl', 'image_url'],
  ['videoUrl', 'video_url'],
  ['audioUrl', 'audio_url'],
  ['fileUrl', 'file_url'],
  ['mediaName', 'media_name', 'originalName', 'original_name'],
  ['mediaMime', 'media_mime', 'mimeType', 'mime_type'],
  ['mediaSize', 'media_size', 'sizeBytes', 'size_bytes'],
  ['storagePath', 'storage_path'],
  ['noteKind', 'note_kind'],
];

export function inBothSpellings(fields: Fields): Fields {
  const found: Fields = {};
  for (const [first, second, ...others] of spellings) {
    // Each name prefers its own value, then its twin's, then the read-only ones. With only
    // `sizeBytes: 5`, both `mediaSize` and `media_size` become 5; with no value both are null.
    found[first] = firstOf(fields, first, second, ...others) ?? null;
    found[second] = firstOf(fields, second, first, ...others) ?? null;
  }
  return found;
}
