import { type Fields, fieldsOf, isSame } from '@/base/fields';

/*
 * Phones write whole records, and much in them may be from an old copy. So a record can name in
 * `changedFields` what this phone has changed. Of a row that is there the server takes nothing else.
 */

/** Names what the second one says differently. Empty texts, zero and false are the same as nothing. */
const differences = (before: Fields, after: Fields): string[] =>
  Object.keys(after).filter((name) => !isSame(before[name] || null, after[name] || null));

/**
 * Names what was changed in a record since these earlier states of it, in its own words and in those of its
 * row and of the row's extras. Null stands for a new record, of which the server takes all. If it has that one
 * already, an answer was lost, and only what was changed since the first sending counts.
 */
export function changesSince(
  earlier: readonly (Fields | null)[],
  record: Fields,
  rowOf: (record: Fields) => Fields,
  extrasColumn: string,
): string[] {
  const row = rowOf(record);
  const names = earlier.flatMap((before) => {
    if (!before) return ['id'];
    const rowBefore = rowOf(before);
    return [
      ...differences(before, record),
      ...differences(rowBefore, row),
      ...differences(fieldsOf(rowBefore[extrasColumn]), fieldsOf(row[extrasColumn])),
    ];
  });
  return [...new Set(names)].filter((name) => name !== extrasColumn);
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

/** A list with what was changed here since `before`, entry by entry, and else with what is `stored` by now. */
export function mergedList<Entry extends object>(
  before: readonly Entry[],
  changed: readonly Entry[],
  stored: readonly Entry[],
  key: keyof Entry,
): Entry[] {
  const find = (entries: readonly Entry[], wanted: Entry) =>
    entries.find((entry) => entry[key] === wanted[key]);
  const merged = changed.flatMap((entry) => {
    const [old, now] = [find(before, entry), find(stored, entry)];
    const names = differences((old ?? {}) as Fields, entry as Fields);
    if (now) return [withChanges(now, { ...entry, changedFields: names })];
    // Another phone has removed what nobody has touched here.
    return old && !names.length ? [] : [entry];
  });
  const others = stored.filter((entry) => !find(changed, entry) && !find(before, entry));
  return [...merged, ...others];
}
