import type { Fields } from '@/base/fields';
import { withoutWords } from './secrecy';

/** The columns that repeat what a patch says, with the names under which it may say it. */
const mirrored: [column: string, whenEmpty: string | null, ...names: string[]][] = [
  ['body', '', 'text', 'plainText', 'plain_text'],
  ['encrypted_text', null, 'encrypted_text', 'encryptedText'],
  ['rich_text', null, 'rich_text', 'richText'],
];

/**
 * What a patch writes to a message's row. The server merges its keys into the row's metadata.
 * Beside a cipher text the words stay on the phone.
 */
export function patchedColumns(patch: Fields): Fields {
  const isSealed = Boolean(patch.encrypted_text || patch.encryptedText);
  const metadata = isSealed ? withoutWords(patch) : patch;
  const columns: Fields = { metadata };
  for (const [column, whenEmpty, ...names] of mirrored) {
    if (!names.some((name) => name in metadata)) continue;
    columns[column] =
      names.map((name) => metadata[name]).find((value) => value != null) ?? whenEmpty;
  }
  const type = patch.message_type || patch.type;
  return type ? { ...columns, message_type: type } : columns;
}
