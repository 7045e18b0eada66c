import { type Fields, fieldsOf, isSame } from '@/base/fields';

/*
 * Phones write whole records, and much in them may be from an old copy. So a record can name in
 * `changedFields` what this phone has changed. Of a row that is there the server takes nothing else.
 */

/** Names what the second one says differently. Empty texts, zero and false are the same as nothing. */
const differences = (before: Fields, after: Fields): string[] =>
  Object.keys(after).filter((name) => !isSame(before[name] || null, after[name] || null));

/** Names the columns in which two rows of a record differ, and the fields of the copy that the row holds. */
export function changedFields(before: Fields, after: Fields, copy: string): string[] {
  const columns = differences(before, after).filter((name) => name !== copy);
  return [...new Set([...columns, ...differences(fieldsOf(before[copy]), fieldsOf(after[copy]))])];
}

const listIn = (record: Fields) =>
  Array.isArray(record.changedFields) ? (record.changedFields as string[]) : null;

/** What to send in place of both, if the later record was made from the earlier one. */
export function joinChanges(earlier: Fields, later: Fields): Fields {
  const [first, second] = [listIn(earlier), listIn(later)];
  if (!second) return later;
  return { ...later, changedFields: first && [...new Set([...first, ...second])] };
}

/** The stored record with what was changed in the other one, which is all of it if it has no list. */
export function withChanges<Item extends object>(stored: Item, changed: Item): Item {
  const names = listIn(changed as Fields);
  if (!names) return changed;
  const known = Object.entries(changed).filter(([name]) => names.includes(name));
  return { ...stored, ...Object.fromEntries(known) };
}
