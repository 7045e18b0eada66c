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

/** Unknown statuses rank as low as "failed". */
export const statusRank = (status: unknown): number =>
  ranks[String(status ?? '').toLowerCase() as MessageStatus] ?? -1;
