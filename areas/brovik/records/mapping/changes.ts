import { type Fields, fieldsOf, isSame } from '@/base/fields';

/*
 * Phones write whole records, and much in them may be from an old copy. So a record can name in
 * `changedFields` what this phone has changed. Of a row that is there the server takes nothing else.
 */

/** Names what the second one says differently. Empty texts, zero and false are the same as nothing. */
const differences = (before: Fields, after: Fields): string[] =>
  Object.keys(after).filter((name) => !isSame(before[name] || null, after[name] || null));

/**
 * Names what differs in a record and in its row, whose `copy` holds what has no column. Before a new record
 * there was null: the server takes all of it. If it has that one already, its first answer was lost.
 */
export function changesFrom(
  before: Fields | null,
  after: Fields,
  rowOf: (record: Fields) => Fields,
  copy: string,
): string[] {
  if (!before) return ['id'];
  const [stored, written] = [rowOf(before), rowOf(after)];
  const names = new Set([
    ...differences(before, after),
    ...differences(stored, written),
    ...differences(fieldsOf(stored[copy]), fieldsOf(written[copy])),
  ]);
  names.delete(copy);
  return [...names];
}

const listIn = (record: Fields) =>
  Array.isArray(record.changedFields) ? (record.changedFields as string[]) : null;

/** What to send in place of both, if the later record was made from the earlier one. */
export function joinChanges(earlier: Fields, later: Fields): Fields {
  const [first, second] = [listIn(earlier), listIn(later)];
  if (!second) return later;
  return { ...earlier, ...later, changedFields: first && [...new Set([...first, ...second])] };
}

/** The stored record with what was changed in the other one, which is all of it if it has no list. */
export function withChanges<Item extends object>(stored: Item, changed: Item): Item {
  const names = listIn(changed as Fields);
  if (!names) return changed;
  const known = Object.entries(changed).filter(([name]) => names.includes(name));
  return { ...stored, ...Object.fromEntries(known) };
}
