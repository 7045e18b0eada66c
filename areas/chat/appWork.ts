import { perPerson, perSession, type WorkItem } from '@/areas/account/work/workItem';
import { registerThisPhone } from './keys/envelopes';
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

/** Sends messages that were written offline, whichever screen is open. */
export const outbox: WorkItem = {
  inputs: perPerson,
  start: ({ userId }) => startOutbox(userId),
};
