import { parseDay, typedDay } from '@/base/dates';

const halfADay = 12 * 60 * 60 * 1000;

/**
 * Takes milliseconds, a day, or the text of a moment. A day, such as DD/MM/YYYY, is stored as its
 * midnight in UTC, so that phones in other time zones read the same one.
 */
export function parseOrderDateToMs(value: unknown): number | null {
  if (typeof value === 'number') return Number.isFinite(value) ? value : null;
  const text = String(value ?? '').trim();
  if (!text) return null;
  if (/^\d+$/.test(text)) return Number(text);
  const day = parseDay(text);
  const time = Date.parse(day ?? text);
  return Number.isFinite(time) ? time : null;
}

/**
 * The day as DD/MM/YYYY, or the fallback if it is no time. Older rows have the midnight of the phone that
 * wrote them, which lies up to half a day beside that of UTC.
 */
export function formatOrderDateMs<Fallback>(value: unknown, fallback: Fallback): string | Fallback {
  if (value === undefined || value === null || value === '') return fallback;
  const date = new Date(Number(value) + halfADay);
  if (Number.isNaN(date.getTime())) return fallback;
  return typedDay(date.toISOString().slice(0, 10));
}

/** A due date as it may stand in any record, as DD/MM/YYYY. "" if there is none. */
export const formatDayMonthYear = (value: unknown): string =>
  formatOrderDateMs(parseOrderDateToMs(value), '');
