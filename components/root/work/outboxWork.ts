import { startOutbox } from '@/lib/chat';
import { forPerson, type WorkItem } from './workItem';

/** What was written without a network goes out by itself, whichever screen shows. */
export const outbox: WorkItem = {
  inputs: forPerson,
  start: ({ userId }) => startOutbox(userId),
};
