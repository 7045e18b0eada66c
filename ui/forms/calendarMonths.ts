import { type Day, dayOf } from '@/base/dates';

export interface Range {
  earliest: Day;
  latest: Day;
}

const partsOf = (day: Day) =>
  day.split('-').map(Number) as [year: number, month: number, date: number];

const monthOf = (day: Day) => day.slice(0, 7);

export const yearOf = (day: Day): number => partsOf(day)[0];

export const daysInMonth = (day: Day): number => {
  const [year, month] = partsOf(day);
  return new Date(year, month, 0).getDate();
};

/** Months may run over into other years. Avoids days like 31 February. */
function dayAt(year: number, month: number, date: number): Day {
  const first = dayOf(new Date(year, month - 1, 1));
  return withDate(first, Math.min(date, daysInMonth(first)));
}

export const withDate = (day: Day, date: number): Day =>
  `${monthOf(day)}-${String(date).padStart(2, '0')}`;

/** Returns the same day if the range has nothing of the new month. */
export function stepMonth(day: Day, step: -1 | 1, { earliest, latest }: Range): Day {
  const [year, month, date] = partsOf(day);
  const next = dayAt(year, month + step, date);
  return monthOf(next) < monthOf(earliest) || monthOf(next) > monthOf(latest) ? day : next;
}

/** Keeps to the months of the range, as not all of its years are whole. */
export function withYear(day: Day, year: number, { earliest, latest }: Range): Day {
  const [, month, date] = partsOf(day);
  const next = dayAt(year, month, date);
  if (monthOf(next) < monthOf(earliest)) return dayAt(year, partsOf(earliest)[1], date);
  return monthOf(next) > monthOf(latest) ? dayAt(year, partsOf(latest)[1], date) : next;
}
