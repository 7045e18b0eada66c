import { useAppStore } from '@/store/appStore';
import { online } from './session/online';
import { checkAccountKeyMigration, forgetAccountKeyCheck } from './signIn/accountKeyMigration';
import { sendUnsentSignOuts } from './signIn/signOut';
import type { WorkItem } from './work/workItem';

/** Not while somebody is signed in: the server ends all sessions of the phone's person. */
export const unsentSignOuts: WorkItem = {
  inputs: (now) => now.hydrated && !now.offline && now.userId === '' && [],
  start() {
    sendUnsentSignOuts().catch((error) => {
      console.warn('[Auth] the server does not know of a sign-out yet', error);
    });
  },
};

/**
 * Removes an outdated flag from accounts of older versions: the server decides whether they need a
 * key.
 */
export const legacyMigrationFlag: WorkItem = {
  inputs: (now) => [now.user],
  start(now) {
    if (now.user?.makMigrationRequired !== true) return;
    const { makMigrationRequired: _, ...user } = now.user;
    useAppStore.getState().setUser(user);
    forgetAccountKeyCheck();
    online.leaveRecoveryMode();
  },
};

export const accountKeyMigration: WorkItem = {
  inputs: (now) =>
    now.hydrated &&
    now.agreementAccepted === true &&
    !now.offline &&
    !now.recoveryMode &&
    now.userId !== '' && [now.userId, now.token, now.admitted],
  start(now, isCurrent) {
    void checkAccountKeyMigration({
      userId: now.userId,
      token: now.token,
      phone: now.user?.phone ?? '',
      isAdmitted: now.admitted,
      isCurrent,
      actions: {
        leaveRecoveryMode: online.leaveRecoveryMode,
        enterRecoveryMode: online.enterRecoveryMode,
        requireRecovery: online.validation.requireRecovery,
      },
    });
  },
};
