import type { BrovikMeasurementEntry } from '../../records/people/clients';

type Entries = readonly BrovikMeasurementEntry[];

/**
 * Measurements of one client from two phones: what was typed here, and of all else what is `stored` by now.
 * `before` is what the typing began with.
 */
export function mergedMeasurements(
  before: Entries,
  typed: Entries,
  stored: Entries,
): BrovikMeasurementEntry[] {
  const unitIn = (entries: Entries) => entries.find(({ unit }) => unit)?.unit ?? 'cm';
  // A list has one unit, and nothing converts the values of another.
  if (unitIn(typed) !== unitIn(stored)) return [...typed];
  const labelled = (entries: Entries, { label }: BrovikMeasurementEntry) =>
    entries.find((entry) => entry.label === label);
  const others = stored.filter((entry) => !labelled(typed, entry) && !labelled(before, entry));
  const merged = typed.flatMap((entry) => {
    const [old, now] = [labelled(before, entry), labelled(stored, entry)];
    if (entry.value !== (old?.value ?? '')) return [entry];
    if (now) return [{ ...entry, value: now.value }];
    // Another phone has removed what nobody has touched here.
    return old ? [] : [entry];
  });
  return [...merged, ...others];
}
