import type { Fields } from '@/base/fields';
import { withoutTexts } from './secrecy';

/** Columns that repeat a value of the patch, and its possible names there. */
const mirrored: [column: string, whenEmpty: string | null, ...names: string[]][] = [
  ['body', '', 'text', 'plainText', 'plain_text'],
  ['encrypted_text', null, 'encrypted_text', 'encryptedText'],
  ['rich_text', null, 'rich_text', 'richText'],
];

/**
 * The columns that a patch changes. The server merges `metadata` into the row's. Beside an
 * encrypted text, the clear text is left out.
 */
export function patchedColumns(patch: Fields): Fields {
  const isSealed = Boolean(patch.encrypted_text || patch.encryptedText);
  const metadata = isSealed ? withoutTexts(patch) : patch;
  const columns: Fields = { metadata };
  for (const [column, whenEmpty, ...names] of mirrored) {
    if (!names.some((name) => name in metadata)) continue;
    columns[column] =
      names.map((name) => metadata[name]).find((value) => value != null) ?? whenEmpty;
  }
  const type = patch.message_type || patch.type;
  return type ? { ...columns, message_type: type } : columns;
}
