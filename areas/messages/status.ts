import type { MessageStatus } from './records';

const ranks: Record<MessageStatus, number> = {
  failed: -1,
  sending: 0,
  queued: 1,
  sent: 2,
  delivered: 3,
  read: 4,
};

/** How far a message has come. Whatever is no status counts as little as a failure. */
export const statusRank = (status: unknown): number =>
  ranks[String(status ?? '').toLowerCase() as MessageStatus] ?? -1;
