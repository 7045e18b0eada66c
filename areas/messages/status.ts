import type { MessageStatus } from './records';

const ranks: Record<MessageStatus, number> = {
  failed: -1,
  sending: 0,
  queued: 1,
  sent: 2,
  delivered: 3,
  read: 4,
};

/** It has yet to reach the server. */
export const isWaiting = ({ status }: { status?: MessageStatus }): boolean =>
  status === 'sending' || status === 'queued';

/** Until it has gone out it shows among the newest messages, however old it is. */
export const willBeSent = (message: { status?: MessageStatus; deleted?: boolean }): boolean =>
  isWaiting(message) && !message.deleted;

/** Unknown statuses rank as low as "failed". */
export const statusRank = (status: unknown): number =>
  ranks[String(status ?? '').toLowerCase() as MessageStatus] ?? -1;
