import { dayOf, typedDay } from '@/base/dates';

const dayMonthYear = /^(\d{2})\/(\d{2})\/(\d{4})$/;

/** Takes milliseconds, DD/MM/YYYY for the start of that day on this phone, or the text of a date. */
export function parseOrderDateToMs(value: unknown): number | null {
  if (typeof value === 'number') return Number.isFinite(value) ? value : null;
  const text = String(value ?? '').trim();
  if (!text) return null;
  if (/^\d+$/.test(text)) return Number(text);
  const [, day, month, year] = dayMonthYear.exec(text) ?? [];
  const time = day
    ? new Date(Number(year), Number(month) - 1, Number(day)).getTime()
    : Date.parse(text);
  return Number.isFinite(time) ? time : null;
}

/** As DD/MM/YYYY, or the fallback if it is no time. */
export function formatOrderDateMs<Fallback>(value: unknown, fallback: Fallback): string | Fallback {
  if (value === undefined || value === null || value === '') return fallback;
  const date = new Date(Number(value));
  return Number.isNaN(date.getTime()) ? fallback : typedDay(dayOf(date));
}
