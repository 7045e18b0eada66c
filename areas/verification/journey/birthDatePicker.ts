import { earliestBirthYear, parseDob } from '@/contract/verification/dateOfBirth';

/** The selected day. Months start at 0. */
export interface PickedDay {
  year: number;
  month: number;
  day: number;
}

/** Selected when there is no answer yet. */
const usualStart: PickedDay = { year: 1990, month: 0, day: 1 };

const dayOf = (date: Date): PickedDay => ({
  year: date.getFullYear(),
  month: date.getMonth(),
  day: date.getDate(),
});

export const daysInMonth = ({ year, month }: PickedDay): number =>
  new Date(year, month + 1, 0).getDate();

/** Avoids days like 31 February. */
const clamped = (picked: PickedDay): PickedDay => ({
  ...picked,
  day: Math.min(picked.day, daysInMonth(picked)),
});

export function startingDay(answer: string): PickedDay {
  const date = parseDob(answer);
  return date ? dayOf(date) : usualStart;
}

/** Returns the same day if the new month is before 1900 or in the future. */
export function changeDobMonth(picked: PickedDay, step: -1 | 1, now = new Date()): PickedDay {
  const first = new Date(picked.year, picked.month + step, 1);
  if (first.getFullYear() < earliestBirthYear || first > now) return picked;
  return clamped({ ...dayOf(first), day: picked.day });
}

export function chooseYear(picked: PickedDay, year: number, now = new Date()): PickedDay {
  const isThisYear = year === now.getFullYear();
  const month = isThisYear ? Math.min(picked.month, now.getMonth()) : picked.month;
  return clamped({ ...picked, year, month });
}

export const isInFuture = ({ year, month, day }: PickedDay, now = new Date()): boolean =>
  new Date(year, month, day) > now;

const twoDigits = (value: number) => String(value).padStart(2, '0');

/** YYYY-MM-DD. `toISOString` would return the day before in some time zones. */
export const writtenDay = ({ year, month, day }: PickedDay): string =>
  `${year}-${twoDigits(month + 1)}-${twoDigits(day)}`;

/** For example March 7, 1990. */
export const spokenDay = (date: Date): string =>
  date.toLocaleDateString('en-US', { month: 'long', day: 'numeric', year: 'numeric' });

export const spokenMonth = ({ year, month }: PickedDay): string =>
  new Date(year, month).toLocaleDateString('en-US', { month: 'long', year: 'numeric' });
