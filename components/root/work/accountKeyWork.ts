/*
 * Settles whether the account still needs a key, in two jobs that both act on recovery mode
 * through the session. One strips an outdated flag from the stored user; the other runs the actual
 * check and lets it enter or leave recovery mode.
 */
import { checkAccountKeyMigration, forgetAccountKeyCheck } from '@/lib/auth/accountKeyMigration';
import { useAppStore } from '@/store/appStore';
import type { WorkItem } from './workItem';

/** Accounts stored by older versions may still say that they need a key. The services know better. */
export const legacyMigrationFlag: WorkItem = {
  name: 'legacy migration flag',
  inputs: (now) => [now.user],
  start(now, session) {
    if (now.user?.makMigrationRequired !== true) return undefined;
    const { makMigrationRequired: _, ...user } = now.user;
    // The new user object changes this job's only input, so it starts once more. That run finds no
    // flag and stops at the first line, which keeps this from looping.
    useAppStore.getState().setUser(user);
    forgetAccountKeyCheck();
    session.leaveRecoveryMode();
    return undefined;
  },
};

export const accountKeyMigration: WorkItem = {
  name: 'account-key migration check',
  inputs: (now) => [
    now.hydrated,
    now.agreementAccepted,
    now.offline,
    now.userId,
    now.token,
    now.recoveryMode,
    now.admitted,
  ],
  start(now, session) {
    const isReady = now.hydrated && now.agreementAccepted === true && !now.offline;
    if (!isReady || !now.userId || now.recoveryMode) return undefined;
    let isCurrent = true;
    void checkAccountKeyMigration({
      userId: now.userId,
      token: now.token,
      phone: now.user?.phone ?? '',
      isAdmitted: now.admitted,
      // Read through a function, so that the running check sees the value at that moment and not
      // the one from its start.
      isCurrent: () => isCurrent,
      actions: {
        leaveRecoveryMode: session.leaveRecoveryMode,
        enterRecoveryMode: (tokenAtStart) => session.enterRecoveryMode(tokenAtStart),
        requireRecovery: session.validation.requireRecovery,
      },
    });
    return () => {
      isCurrent = false;
    };
  },
};
