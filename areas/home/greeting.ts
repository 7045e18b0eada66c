/*
 * Words the time of day and the date: hours 0 to 11 are morning, 12 to 16 afternoon and 17 to 23
 * evening.
 */
import { dateFormat } from '@/base/dates';

/** By the phone's local time. */
export function greetingAt(time: number): string {
  const hour = new Date(time).getHours();
  if (hour < 12) return 'Good morning';
  return hour < 17 ? 'Good afternoon' : 'Good evening';
}

/** "Tuesday 3 November" */
export const longDate = dateFormat({ weekday: 'long', day: 'numeric', month: 'long' }, 'en-GB');
