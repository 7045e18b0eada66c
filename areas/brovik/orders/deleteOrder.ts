/*
 * Asks before deleting a job, then removes its record and reports the outcome. A failure ends the
 * work early, so the form and the success message are reached only once removeRecord has resolved.
 */
import { failureOf } from '@/base/failure';
import type { BrovikOrder } from '../records/work/orders';
import { workspaceAlert } from '../workspace/alerts';
import { removeRecord } from '../workspace/unsent';
import type { Workspace } from '../workspace/workspace.types';
import { jobForm, resetJobForm } from './jobForm';
import { orderChanges } from './orders';

export function askToDeleteOrder(workspace: Workspace, order: BrovikOrder): void {
  const label = order.serialNo || order.garmentType || 'this Job';
  workspaceAlert(workspace, 'warning', 'Delete Job', `Permanently delete ${label}?`, [
    { text: 'Cancel', style: 'cancel' },
    {
      text: 'Delete',
      style: 'destructive',
      onPress: () => void deleteOrder(workspace, order, label),
    },
  ]);
}

async function deleteOrder(workspace: Workspace, order: BrovikOrder, label: string): Promise<void> {
  try {
    await removeRecord(workspace, orderChanges, order.id);
  } catch (error) {
    const { message } = failureOf(error, 'Unable to delete this Job.');
    workspaceAlert(workspace, 'error', 'Delete Failed', message);
    return;
  }
  // A form still holding the deleted draft would build its next order on that draft, with the same
  // id. Forms for other jobs keep what was typed.
  if (jobForm.of(workspace).savedDraftOrder?.id === order.id) resetJobForm(workspace);
  workspaceAlert(workspace, 'success', 'Job Deleted', `${label} has been deleted.`);
}
