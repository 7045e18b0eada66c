import { perPerson, perSession, type WorkItem } from '@/areas/account/work/workItem';
import { registerThisPhone } from './keys/envelopes';
import { startKeySharing } from './keys/shareKeys';
import { followRevisions } from './messages/followRevisions';
import { startOutbox } from './sending/outbox';

/** Other phones need this phone's public key to share conversation keys with it. */
export const deviceKeyRegistration: WorkItem = {
  inputs: perSession,
  start() {
    registerThisPhone().catch((error) =>
      console.warn('[ChatCrypto] device key registration failed:', error),
    );
  },
};

/** Lets new phones read earlier messages, whichever screen is open here. */
export const keySharing: WorkItem = {
  inputs: perSession,
  start: ({ userId }) => startKeySharing(userId),
};

/** Sends messages that were written offline, whichever screen is open. */
export const outbox: WorkItem = {
  inputs: perPerson,
  start: ({ userId }) => startOutbox(userId),
};

/** What others delete and correct changes on this phone, too, whichever chats are open. */
export const revisions: WorkItem = {
  inputs: perSession,
  start: ({ userId }) => followRevisions(userId),
};
