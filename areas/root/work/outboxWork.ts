import { startOutbox } from '@/areas/chat';
import { perPerson, type WorkItem } from './workItem';

/** Sends messages that were written offline, whichever screen is open. */
export const outbox: WorkItem = {
  inputs: perPerson,
  start: ({ userId }) => startOutbox(userId),
};
