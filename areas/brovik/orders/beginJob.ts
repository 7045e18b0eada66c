import type { BrovikOrder } from '../records/work/orders';
import { workspaceAlert } from '../workspace/alerts';
import { frame, openTab } from '../workspace/frame';
import type { Workspace } from '../workspace/workspace.types';
import { hasUnfinishedJob, jobForm, openJobForm, resetJobForm, takeUpDraft } from './jobForm';
import { orders } from './orders';

/** Fills the form anew, unless the person would rather go on with what is in it. */
function replaceJob(workspace: Workspace, action: string, replace: () => void): void {
  const form = jobForm.of(workspace);
  if (!hasUnfinishedJob(form)) return replace();
  const whose = form.clientName ? ` for ${form.clientName}` : '';
  const fate = form.savedDraftOrder
    ? 'Its saved draft stays in your list of jobs.'
    : 'It has not been saved, and would be lost.';
  workspaceAlert(
    workspace,
    'info',
    'Unfinished Job',
    `There is still a job${whose} in the form. ${fate}`,
    [
      { text: action, style: 'cancel', onPress: replace },
      { text: 'Go On With It', onPress: () => openJobForm(workspace) },
    ],
  );
}

export const beginJob = (workspace: Workspace): void =>
  replaceJob(workspace, 'Begin New', () => {
    resetJobForm(workspace);
    openJobForm(workspace);
  });

/** Where work on it goes on: a draft in the form, any other order with its details. */
export function openJob(workspace: Workspace, order: BrovikOrder): void {
  if (order.status === 'draft') continueDraft(workspace, order);
  else frame.change(workspace, { orderDetail: order.id });
}

/** With what was typed since it was saved. */
function continueDraft(workspace: Workspace, draft: BrovikOrder): void {
  openTab(workspace, 'businessOrders');
  orders.change(workspace, { businessOrdersSubTab: 'manual' });
  if (jobForm.of(workspace).savedDraftOrder?.id === draft.id) openJobForm(workspace);
  else replaceJob(workspace, 'Open Draft', () => takeUpDraft(workspace, draft));
}
