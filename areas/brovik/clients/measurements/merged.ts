import type { BrovikMeasurementEntry } from '../../records/people/clients';

/**
 * Measurements of one person from two phones: what was typed here, and of all else what is `stored` by now.
 * `before` is what the typing began with.
 */
export function mergedMeasurements<Entry extends BrovikMeasurementEntry>(
  before: readonly Entry[],
  typed: readonly Entry[],
  stored: readonly Entry[],
): Entry[] {
  const unitIn = (entries: readonly Entry[]) => entries.find(({ unit }) => unit)?.unit ?? 'cm';
  // A list has one unit, and nothing converts the values of another.
  if (unitIn(typed) !== unitIn(stored)) return [...typed];
  const labelled = (entries: readonly Entry[], { label }: Entry) =>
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
