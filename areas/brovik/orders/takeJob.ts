import { failureOf } from '@/base/failure';
import { hasOnlineAccess } from '@/server/access';
import { isTaxKnown, policies, requirePolicies } from '../policies/policies';
import { workspaceAlert } from '../workspace/alerts';
import { frame } from '../workspace/frame';
import { buildTimelineEntry } from '../workspace/telling/history';
import type { Workspace } from '../workspace/workspace.types';
import { storeOrder } from './changeOrder';
import { buildOrderFromForm, jobForm, jobProblem, resetJobForm } from './jobForm';
import { orderOf, orders } from './orders';
import { loadProforma } from './proformas';

/** Tells what is wrong with the form. Returns whether it may be saved. */
async function validateOrderForm(workspace: Workspace): Promise<boolean> {
  if (hasOnlineAccess()) {
    await requirePolicies(workspace).catch((error) =>
      console.warn('[Brovik] policies not loaded', error),
    );
  }
  const problem = jobProblem(policies.of(workspace), jobForm.of(workspace));
  if (problem) workspaceAlert(workspace, ...problem);
  return !problem;
}

/** A draft may be saved without it: what it costs is worked out again when it is opened. */
function requireTax(workspace: Workspace): boolean {
  const hasTax = !jobForm.of(workspace).applyVat || isTaxKnown(workspace);
  if (!hasTax) {
    const message =
      'The client would be billed without VAT, as this phone hasn’t loaded it yet. Open the order when you are online.';
    workspaceAlert(workspace, 'warning', 'VAT Not Loaded Yet', message);
  }
  return hasTax;
}

/** "Save Order": keeps the job as a draft, which its client doesn't see yet. */
export async function saveOrderDraft(workspace: Workspace): Promise<void> {
  if (!(await validateOrderForm(workspace))) return;
  try {
    const order = buildOrderFromForm(workspace);
    const before = jobForm.of(workspace).savedDraftOrder;
    const result = await storeOrder(workspace, order, { before });
    const { serialNo, status } = orderOf(workspace, order.id) ?? order;
    if (status !== 'draft') {
      resetJobForm(workspace);
      frame.change(workspace, { orderDetail: order.id });
      const message = `${serialNo} was opened on another phone meanwhile. Check that it has what you typed here.`;
      workspaceAlert(workspace, 'info', 'Order Already Open', message);
      return;
    }
    jobForm.change(workspace, {
      // As it was typed here, so that later changes can be told from it. The server may have counted the number on.
      savedDraftOrder: { ...order, serialNo },
      acceptedOrderSeed: null,
    });
    const saved = `${serialNo} has been saved${result === 'waiting' ? ' on this phone' : ''}.`;
    workspaceAlert(
      workspace,
      'success',
      'Order Saved',
      `${saved} Tap Open Order to activate it and generate the PI.`,
    );
  } catch (error) {
    const { message } = failureOf(error, 'Could not save the order. Please try again.');
    workspaceAlert(workspace, 'error', 'Order Not Saved', message);
  }
}

/** "Open Order": the work begins, and there is an invoice for it. */
export async function openOrder(workspace: Workspace): Promise<void> {
  const before = jobForm.of(workspace).savedDraftOrder;
  if (!before) {
    workspaceAlert(workspace, 'warning', 'Save Order First', 'Save the order before opening it.');
    return;
  }
  if (!(await validateOrderForm(workspace)) || !requireTax(workspace)) return;
  const now = Date.now();
  const draft = buildOrderFromForm(workspace);
  const opened = {
    ...draft,
    status: 'pending',
    openedAt: now,
    updatedAt: now,
    timeline: [
      ...draft.timeline,
      buildTimelineEntry(workspace, 'order_opened', 'Order opened', {
        ...{ status: 'pending', from: 'draft', to: 'pending' },
      }),
    ],
  };
  try {
    await storeOrder(workspace, opened, { before });
  } catch (error) {
    const { message } = failureOf(
      error,
      'The Order could not be activated. The saved draft has been preserved.',
    );
    workspaceAlert(workspace, 'error', 'Open Order Failed', message);
    return;
  }
  resetJobForm(workspace);
  orders.change(workspace, { businessOrdersSubTab: 'jobs' });
  frame.change(workspace, { orderDetail: opened.id });
  // The new order's invoice opens over it. Without a connection, there is none yet.
  const invoice = await loadProforma(workspace, orderOf(workspace, opened.id) ?? opened).catch(
    () => null,
  );
  // They may have gone elsewhere meanwhile.
  if (invoice && frame.of(workspace).orderDetail === opened.id) {
    frame.change(workspace, { proformaPreview: invoice.id });
  }
}
