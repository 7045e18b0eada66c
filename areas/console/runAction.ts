import { sanitizeUserFacingError } from '@/base/alerts/userFacingError';
import { useAppStore } from '@/store/appStore';
import { type NewAuditEntry, writeAdminAuditLog } from './audit/auditLog';
import type { ConsolePage } from './consolePage';

/** Who acts, for the fields of a changed record. */
export interface StaffMember {
  uid: string;
  name: string;
}

export interface ConsoleAction {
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

/** The database names the table. People only need to know that it refused them. */
const isRefusal = (message: string) => message.includes('row-level security');

function messageOf(error: unknown): string {
  const { message } = (error ?? {}) as Partial<Error>;
  if (typeof message !== 'string') return '';
  return isRefusal(message) ? 'Your role does not allow this.' : message;
}

/** What is being changed now, so that a second tap does nothing. */
const targets = new Set<string>();

/** Every action of the console: it stops at the first failure, and undoes nothing. */
export async function runAction(page: ConsolePage, action: ConsoleAction): Promise<void> {
  const { targetId = '' } = action.audit;
  if (targets.has(targetId)) return;
  targets.add(targetId);
  await run(page, action).finally(() => targets.delete(targetId));
}

async function run(page: ConsolePage, action: ConsoleAction): Promise<void> {
  const { user } = useAppStore.getState();
  const staff = { uid: user?.ovUserId ?? '', name: user?.name || 'Commander' };
  try {
    await action.write(staff);
    await writeAdminAuditLog({ ...action.audit, actorUid: staff.uid });
  } catch (error) {
    const show = action.showFailure ?? page.showMsg;
    show(sanitizeUserFacingError(messageOf(error), action.failure));
    return;
  }
  action.close?.();
  page.showMsg(action.success);
}
