import { reasonOf } from '@/server/requestErrors';
import { useAppStore } from '@/store/appStore';
import { createTasks } from '@/store/tasks';
import { type NewAuditEntry, writeAdminAuditLog } from './audit/auditLog';
import type { ConsolePage } from './consolePage';
import { notYourRole } from './roles';

/** Who acts, for the fields of a changed record. */
export interface StaffMember {
  uid: string;
  name: string;
}

interface ConsoleAction {
  write: (staff: StaffMember) => Promise<unknown>;
  audit: Omit<NewAuditEntry, 'actorUid'>;
  /** Closes the panel and clears the fields. */
  close?: () => void;
  success: string;
  /** For errors without a message for people. */
  failure: string;
  /** Where errors show, if not above the console. */
  showFailure?: (message: string) => void;
}

/** By what is being changed, so that a second tap does nothing. */
export const actionTasks = createTasks();

/** Every action of the console: it stops at the first failure, and undoes nothing. */
export async function runAction(page: ConsolePage, action: ConsoleAction): Promise<void> {
  const { user } = useAppStore.getState();
  const staff = { uid: user?.ovUserId ?? '', name: user?.name || 'Commander' };
  const { targetId: key } = action.audit;
  const onFailure = action.showFailure ?? ((problem) => page.showMsg(problem, 'error'));
  const isDone = await actionTasks.run({ key, failure: action.failure, onFailure }, async () => {
    await action.write(staff).catch((error) => {
      // Its other refusals have words of their own.
      const isNotAllowed = /row-level security|permission denied/.test(reasonOf(error));
      throw isNotAllowed ? new Error(notYourRole) : error;
    });
    await writeAdminAuditLog({ ...action.audit, actorUid: staff.uid });
  });
  if (!isDone) return;
  action.close?.();
  page.showMsg(action.success);
}
