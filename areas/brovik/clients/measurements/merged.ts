import { mergedList } from '../../records/mapping/changes';
import type { BrovikMeasurementEntry } from '../../records/people/clients';
import type { MeasurementUnit } from '../../records/people/measurements';
import { filledIn } from '../book/people';
import { lengthIn } from './lengthIn';

const perInch = 2.54;

/** So often in a row another phone can be quicker to store measurements. */
export const maxTries = 5;

/** What can't be read as a number stays as it was typed. */
export function inUnit(value: string, from: MeasurementUnit, to: MeasurementUnit): string {
  const number = lengthIn(value);
  if (from === to || !number) return value;
  const converted = number * (to === 'cm' ? perInch : 1 / perInch);
  return String(Math.round(converted * 10) / 10);
}

/** What was measured of one person, all in one unit. */
export interface Measured<Entry = BrovikMeasurementEntry> {
  unit: MeasurementUnit;
  entries: readonly Entry[];
}

/** An empty list takes the usual unit. */
export const measuredIn = (
  entries: readonly BrovikMeasurementEntry[],
  usual: MeasurementUnit,
): Measured => ({
  unit: entries.find(({ unit }) => unit)?.unit ?? (filledIn(entries) ? 'cm' : usual),
  entries,
});

/**
 * Measurements from two phones: what was typed here since `before`, and of all else what is `stored` by now,
 * in the unit that was chosen last.
 */
export function mergedMeasurements<Entry extends { value: string }>(
  before: Measured<Entry>,
  typed: Measured<Entry>,
  stored: Measured<Entry>,
  key: keyof Entry,
): Measured<Entry> {
  const unit = typed.unit === before.unit ? stored.unit : typed.unit;
  const converted = ({ unit: from, entries }: Measured<Entry>) =>
    entries.map((entry) => ({
      ...entry,
      value: inUnit(entry.value, from, unit),
      // Clients' entries name it each.
      ...('unit' in entry && { unit }),
    }));
  const entries = mergedList(converted(before), converted(typed), converted(stored), key);
  return { unit, entries };
}
