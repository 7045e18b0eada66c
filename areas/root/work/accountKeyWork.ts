/*
 * Holds two pieces of work on the account key: one cleans the stored user, the other checks
 * whether a migration is needed and switches recovery mode through the session.
 */
import {
  checkAccountKeyMigration,
  forgetAccountKeyCheck,
} from '@/areas/account/signIn/accountKeyMigration';
import { useAppStore } from '@/store/appStore';
import type { WorkItem } from './workItem';

/**
 * Removes an outdated flag from accounts of older versions: the server decides whether they need a
 * key.
 */
export const legacyMigrationFlag: WorkItem = {
  inputs: (now) => [now.user],
  start(now, session) {
    if (now.user?.makMigrationRequired !== true) return;
    // The copy omits the flag, so once it is stored a further run ends at the test above.
    const { makMigrationRequired: _, ...user } = now.user;
    useAppStore.getState().setUser(user);
    forgetAccountKeyCheck();
    session.leaveRecoveryMode();
  },
};

export const accountKeyMigration: WorkItem = {
  // Yields false until every condition holds. After that, a new token or a change of admission
  // also counts as new input, and the check runs again.
  inputs: (now) =>
    now.hydrated &&
    now.agreementAccepted === true &&
    !now.offline &&
    !now.recoveryMode &&
    now.userId !== '' && [now.userId, now.token, now.admitted],
  start(now, session, isCurrent) {
    void checkAccountKeyMigration({
      userId: now.userId,
      token: now.token,
      phone: now.user?.phone ?? '',
      isAdmitted: now.admitted,
      isCurrent,
      actions: {
        leaveRecoveryMode: session.leaveRecoveryMode,
        enterRecoveryMode: (tokenAtStart) => session.enterRecoveryMode(tokenAtStart),
        requireRecovery: session.validation.requireRecovery,
      },
    });
  },
};
