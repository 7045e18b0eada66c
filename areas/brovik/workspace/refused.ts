import { failureOf } from '@/base/failure';
import type { Fields } from '@/base/fields';
import { workspaceAlert } from './alerts';
import { frame } from './frame';
import { isGone, kindOf, saveRecord, unsent } from './unsent';
import type { Identified, Workspace, WorkspaceJob } from './workspace.types';

/** Asks what becomes of the changes that the server has refused, one after another. */
export const refusedChanges: WorkspaceJob = {
  inputs(workspace) {
    const { refused, isPutOff } = unsent.of(workspace);
    return refused.length > 0 && !isPutOff && !frame.of(workspace).alert && [refused[0]];
  },
  start(workspace, isCurrent) {
    // With the lists as they are now, another try can get around what another phone has done.
    void workspace.refresh().then(() => {
      if (isCurrent()) askAboutFirst(workspace);
    });
  },
};

function askAboutFirst(workspace: Workspace): void {
  const [refused] = unsent.of(workspace).refused;
  const kind = refused && kindOf(workspace, refused);
  if (!kind) return;
  const { key, id, name } = refused;
  const drop = () =>
    unsent.change(workspace, (now) => ({ refused: now.refused.filter((one) => one.key !== key) }));
  const tryAgain = async () => {
    const record = refused.record as Fields & Identified;
    const names = Array.isArray(record.changedFields) ? record.changedFields : [];
    // Otherwise it has been taken up again meanwhile, and what others have written there stays.
    const isNew = refused.isGone && !kind.list?.of(workspace).some((one) => one.id === id);
    const mended = kind.mended?.(workspace, record, isNew) ?? record;
    try {
      const saving = saveRecord(workspace, kind, mended, {
        // What another phone has deleted is a new record.
        changedFields: ['id', ...names, ...(isNew ? Object.keys(mended) : [])],
      });
      // It waits among the changes by now, so that nothing is lost in between.
      drop();
      await saving;
    } catch (error) {
      // Then it is among them again already.
      if (isGone(error)) return;
      const { message: reason } = failureOf(error, refused.reason);
      unsent.change(workspace, (now) => ({
        refused: [...now.refused.filter((one) => one.id !== id), { ...refused, reason }],
      }));
    }
  };
  const later = () => unsent.change(workspace, { isPutOff: true });
  const reason = refused.reason.replace(/\.?$/, '.');
  const message = `${name}: ${reason} What you entered is still on this phone.`;
  workspaceAlert(workspace, 'info', kind.refusal, message, [
    { text: 'Try Again', onPress: () => void tryAgain() },
    { text: 'Later', style: 'cancel', onPress: later },
    { text: 'Discard', style: 'destructive', onPress: drop },
  ]);
}
