import type { ChatMessage } from '@/areas/messages/records';

/** In milliseconds. Less than a month, so that comparing the day of the month is enough. */
const threeDays = 3 * 86_400_000;

/** Runs for every row at each change, so it compares numbers instead of formatted dates. */
export function isSameDay(one: number | undefined, other: number | undefined): boolean {
  if (!one || !other) return one === other;
  const isNear = Math.abs(one - other) < threeDays;
  return isNear && new Date(one).getDate() === new Date(other).getDate();
}

/** Whether both messages are by one sender on one day. */
export const isSameRun = (older: ChatMessage | undefined, message: ChatMessage): boolean =>
  older !== undefined &&
  older.sender === message.sender &&
  older.type !== 'system' &&
  isSameDay(older.ts, message.ts);
