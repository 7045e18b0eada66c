/**
 * The open registration puts a function here that saves and closes it. It returns false when that
 * fails, and the registration stays open.
 */
export interface RegistrationLeaveSlot {
  leave: ((reason?: string) => Promise<boolean>) | null;
}

/**
 * Everything that would take an open registration away has to go through here, and what follows has to
 * wait for it. Returns whether the action has run.
 */
export async function runAfterRegistrationSave(
  slot: RegistrationLeaveSlot,
  action: () => unknown,
  reason?: string,
): Promise<boolean> {
  if (slot.leave && !(await slot.leave(reason))) return false;
  action();
  return true;
}
