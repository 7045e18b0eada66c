import type { ChatMessage } from '@/lib/messages/records';

export function isSameDay(one: number | undefined, other: number | undefined): boolean {
  if (!one || !other) return one === other;
  return new Date(one).toDateString() === new Date(other).toDateString();
}

/** Whether a message goes on where the one before it ended. */
export const isSameRun = (older: ChatMessage | undefined, message: ChatMessage): boolean =>
  older !== undefined &&
  older.sender === message.sender &&
  older.type !== 'system' &&
  isSameDay(older.ts, message.ts);
