/**
 * A day of the calendar, such as a due date: YYYY-MM-DD. It has no time zone, so it is the same day
 * for everybody. Days can be compared with < and >.
 */
export type Day = string;

/** Milliseconds, the ISO text of a moment, or a day. */
type Time = number | string | Date | null | undefined;

const twoDigits = (value: number) => String(value).padStart(2, '0');

/** The day on which this phone's calendar has the moment. */
export function dayOf(moment: number | Date = Date.now()): Day {
  const date = new Date(moment);
  const year = String(date.getFullYear()).padStart(4, '0');
  return `${year}-${twoDigits(date.getMonth() + 1)}-${twoDigits(date.getDate())}`;
}

/** When the day begins on this phone. */
export function startOfDay(day: Day): Date {
  const [year = 0, month = 1, date = 1] = day.split('-').map(Number);
  return new Date(year, month - 1, date);
}

/** Reads YYYY-MM-DD and what people type, DD/MM/YYYY. Null if there is no such day. */
export function parseDay(text: string): Day | null {
  const [, date, month, year] = /^(\d{1,2})\/(\d{1,2})\/(\d{4})$/.exec(text.trim()) ?? [];
  const day = year ? `${year}-${month?.padStart(2, '0')}-${date?.padStart(2, '0')}` : text.trim();
  // 31 February would become a day in March.
  return /^\d{4}-\d\d-\d\d$/.test(day) && dayOf(startOfDay(day)) === day ? day : null;
}

/** DD/MM/YYYY, as in a field. */
export const typedDay = (day: Day): string => day.split('-').reverse().join('/');

/** Counts as long as there is a second left. */
export const secondsUntil = (moment: number, now = Date.now()): number =>
  Math.max(0, Math.ceil((moment - now) / 1000));

/** A way to show dates: in the phone's own language, unless one is named. "" without a date. */
export function dateFormat(options: Intl.DateTimeFormatOptions, language?: string) {
  // Creating a format takes a phone as long as a hundred uses of it. It keeps the time zone of that moment,
  // while phones travel: so it is UTC, and gets the time on the phone's clock as if it were that of UTC.
  let format: Intl.DateTimeFormat | undefined;
  return (time: Time): string => {
    if (!time) return '';
    const date = typeof time === 'string' && parseDay(time) ? startOfDay(time) : new Date(time);
    if (Number.isNaN(date.getTime())) return '';
    format ??= new Intl.DateTimeFormat(language, { ...options, timeZone: 'UTC' });
    return format.format(date.getTime() - date.getTimezoneOffset() * 60_000);
  };
}

const clock = { hour: '2-digit', minute: '2-digit' } as const;
const shortDay = { day: 'numeric', month: 'short' } as const;

/** 17:40 */
export const formatTime = dateFormat(clock);
/** 2 Nov */
export const formatShortDay = dateFormat(shortDay);
/** 2 Nov 2026 */
export const formatDay = dateFormat({ ...shortDay, year: 'numeric' });
/** 2 Nov 2026, 17:40 */
export const formatMoment = dateFormat({ ...shortDay, year: 'numeric', ...clock });

const isToday = (moment: number, now: number) => dayOf(moment) === dayOf(now);
const isThisYear = (moment: number, now: number) =>
  new Date(moment).getFullYear() === new Date(now).getFullYear();

/** "08:12" today, then "2 Nov"; of other years "2 Nov 2025". */
export function formatTimeOrDay(moment: number, now = Date.now()): string {
  if (isToday(moment, now)) return formatTime(moment);
  return isThisYear(moment, now) ? formatShortDay(moment) : formatDay(moment);
}

/** "Today, 08:12", then "2 Nov, 17:40"; of other years "2 Nov 2025". */
export function formatRecent(moment: number, now = Date.now()): string {
  if (isToday(moment, now)) return `Today, ${formatTime(moment)}`;
  if (!isThisYear(moment, now)) return formatDay(moment);
  return `${formatShortDay(moment)}, ${formatTime(moment)}`;
}
