import { startOutbox } from '@/lib/chat';
import type { WorkItem } from './workItem';

/** What was written without a network goes out by itself, whichever screen shows. */
export const outbox: WorkItem = {
  name: 'outbox',
  inputs: (now) => [now.admitted, now.userId],
  start: (now) => (now.admitted && now.userId ? startOutbox(now.userId) : undefined),
};
