import { startOutbox } from '@/areas/chat';
import { perPerson, type WorkItem } from './workItem';

/** What was written without a network goes out by itself, whichever screen shows. */
export const outbox: WorkItem = {
  inputs: perPerson,
  start: ({ userId }) => startOutbox(userId),
};
