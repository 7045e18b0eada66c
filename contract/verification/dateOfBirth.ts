import { type Day, dayOf, parseDay, startOfDay } from '../../base/dates';

export const earliestBirthDate: Day = '1900-01-01';

/** Parses YYYY-MM-DD as a local day. Null if it isn't a day between 1900 and today. */
export function parseDob(text: string, now = new Date()): Date | null {
  const isPast = text >= earliestBirthDate && text <= dayOf(now);
  return isPast && parseDay(text) === text ? startOfDay(text) : null;
}
