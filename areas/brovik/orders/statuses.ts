/*
 * Moves orders between statuses: through the work, to delivery, into cancelling and back, and
 * assigns them to staff. The async actions look the order up by its id, turn away what can't be
 * done, and hand the new fields to changeOrder with a description of the event. changeOrderStatus
 * and confirmDelivered meet in takeStatus, where the gates of the rooms are asked. The field
 * tellsClientOf goes along with a change, and sendOrder compares it with the stored status to
 * decide whether the client hears of it.
 */
import { inWords } from '@/base/inWords';
import { ordinaryOrderStatus } from '@/contract/tailoringOrders';
import type { BrovikOrder } from '../records/work/orders';
import { workspaceAlert } from '../workspace/alerts';
import { sendCommandCenterAuditEvent } from '../workspace/telling/history';
import type { Workspace } from '../workspace/workspace.types';
import { changeOrder } from './changeOrder';
import { canConfirmDelivery, canReopen, isOver } from './orderFacts';
import { orderOf } from './orders';

/** The column of the production queue that an order belongs to. */
export const productionQueueStage = (status: string): string =>
  status === 'in_progress' ? 'sewing' : status || 'pending';

/** Where the handover stands when an order gets this status. */
export function handoverAfter(
  { handoverStatus, packagingEvidenceId }: BrovikOrder,
  status: string,
) {
  if (ordinaryOrderStatus(status)) return 'production';
  // A status that is neither ordinary nor 'ready' leaves the handover where it stands.
  if (status !== 'ready') return handoverStatus;
  // A packaging video can't be taken again.
  return packagingEvidenceId ? 'evidence_complete' : 'ready';
}

/** Tells what is still in the way. Returns whether the order may go on. */
function passesGates(workspace: Workspace, order: BrovikOrder, status: string): boolean {
  for (const gate of workspace.rooms.flatMap(({ orderGates = [] }) => orderGates)) {
    // The first gate that objects ends the loop, so one obstacle is told at a time and the gates
    // after it aren't asked.
    const obstacle = gate(workspace, order, status);
    if (!obstacle) continue;
    workspaceAlert(workspace, 'info', obstacle.title, obstacle.message);
    return false;
  }
  return true;
}

/** Nothing else changes an order that has ended. Returns whether it has. */
export function mustReopenFirst(workspace: Workspace, order: BrovikOrder): boolean {
  if (!isOver(order)) return false;
  const state = `This order is ${order.status}`;
  workspaceAlert(
    workspace,
    'info',
    'Reopen Order',
    canReopen(order)
      ? `${state}. Reopen it first, then go on with the work.`
      : `${state}, and the client has got the money back. Take a new order instead.`,
  );
  // True also means that the alert is already out, so callers just stop and add no message.
  return true;
}

/** The board and the order's page give it any status of the work. What delivers it is another step. */
export async function changeOrderStatus(
  workspace: Workspace,
  id: string,
  status: string,
): Promise<void> {
  const order = orderOf(workspace, id);
  // An unknown order, or one that has this status already, ends here without a message or a
  // change.
  if (!order || order.status === status) return;
  if (status === 'delivered') {
    workspaceAlert(
      workspace,
      'info',
      'I/C Receipt Required',
      'The T/B cannot mark this Job delivered. Delivery becomes final only when the I/C records the governed opening/receipt evidence and confirms receipt from My Orders.',
    );
    return;
  }
  if (mustReopenFirst(workspace, order)) return;
  if (order.status === 'draft') {
    workspaceAlert(workspace, 'info', 'Open Order', 'This is a draft. Open the order first.');
    return;
  }
  await takeStatus(workspace, order, status);
}

/** Of a client without Orvanta, who can't confirm the receipt there. */
export async function confirmDelivered(workspace: Workspace, id: string): Promise<void> {
  const order = orderOf(workspace, id);
  // Goes straight to takeStatus, since changeOrderStatus stops every 'delivered'. The other branch
  // is there for just that: it shows the notice about the receipt.
  if (order && canConfirmDelivery(order)) await takeStatus(workspace, order, 'delivered');
  else await changeOrderStatus(workspace, id, 'delivered');
}

async function takeStatus(workspace: Workspace, order: BrovikOrder, status: string): Promise<void> {
  const isFinished = status === 'ready' || status === 'delivered';
  if (isFinished && !passesGates(workspace, order, status)) return;
  // Here tellsClientOf is 'ready' or false. False equals no status, so a change to 'in_progress'
  // or 'delivered' on this path sends the client nothing.
  await changeOrder(
    workspace,
    order,
    {
      status,
      handoverStatus: handoverAfter(order, status),
      tellsClientOf: status === 'ready' && status,
    },
    { type: 'status_update', title: `Status changed to ${inWords(status)}`, details: { status } },
  );
}

export function confirmCancelOrder(workspace: Workspace, order: BrovikOrder): void {
  const { id, serialNo, clientUid } = order;
  const told = clientUid && order.status !== 'draft' ? ' The client is told.' : '';
  const message = `${serialNo || 'This order'} ends here, and its invoice can’t be paid any more.${told}`;
  workspaceAlert(workspace, 'warning', 'Cancel Order?', message, [
    { text: 'Keep Order', style: 'cancel' },
    { text: 'Cancel Order', style: 'destructive', onPress: () => void cancelOrder(workspace, id) },
  ]);
}

export async function cancelOrder(workspace: Workspace, id: string): Promise<void> {
  // Looked up again by id, because the order may have changed while the question was open.
  const order = orderOf(workspace, id);
  if (!order || order.status === 'cancelled') return;
  await changeOrder(
    workspace,
    order,
    {
      status: 'cancelled',
      tellsClientOf: order.status !== 'draft' && 'cancelled',
    },
    { type: 'order_cancelled', title: 'Order cancelled', details: { status: 'cancelled' } },
  );
}

/** Takes up a cancelled order again, or one that came back after its delivery. */
export async function reopenOrder(workspace: Workspace, id: string): Promise<void> {
  const order = orderOf(workspace, id);
  if (!order || order.status === 'in_progress') return;
  const status = 'in_progress';
  // The client hears of it only if the order was cancelled before; for one that was delivered,
  // tellsClientOf is false.
  const isChanged = await changeOrder(
    workspace,
    order,
    {
      status,
      handoverStatus: handoverAfter(order, status),
      tellsClientOf: order.status === 'cancelled' && status,
    },
    { type: 'order_reopened', title: 'Order reopened', details: { status } },
  );
  if (!isChanged) return;
  // Sent once the change has gone through, and not awaited. It uses the order as read at the
  // start, so previousStatus is the one before the reopening.
  void sendCommandCenterAuditEvent(workspace, 'order_reopened', 'Order reopened', {
    ...orderInAudits(order),
    tailorId: order.assignedTailorId,
    tailorName: order.assignedTailorName,
    previousStatus: order.status,
    status,
  });
}

/**
 * An empty clientId or clientUid goes out as null.
 */
export const orderInAudits = ({
  id,
  serialNo,
  clientName,
  clientPhone,
  ...order
}: BrovikOrder) => ({
  orderId: id,
  orderSerialNo: serialNo,
  clientId: order.clientId || null,
  clientUid: order.clientUid || null,
  clientName,
  clientPhone,
});

interface Assignee {
  tailorId: string;
  tailorName: string;
}

/** Gives the order to a member of staff, who is known by an id or code, a name, or both. */
export async function assignTailor(
  workspace: Workspace,
  id: string,
  assignee: Assignee,
): Promise<boolean> {
  const order = orderOf(workspace, id);
  const [givenId, givenName] = [assignee.tailorId.trim(), assignee.tailorName.trim()];
  // The check with mustReopenFirst stands last, as it raises an alert: without an order or an
  // assignee there is nothing to tell.
  if (!order || !(givenId || givenName) || mustReopenFirst(workspace, order)) return false;
  // One of the two is enough and fills in for the other: the id 'T7' with an empty name is stored
  // as 'T7' in both.
  const [tailorId, tailorName] = [givenId || givenName, givenName || givenId];
  const now = Date.now();
  const { assignmentHistory: history = [] } = order;
  // A 'pending' order becomes 'assigned', while one with another status keeps it. The history is
  // copied into a new array with the new entry at its end, so earlier assignments stay on record.
  return changeOrder(
    workspace,
    order,
    {
      assignedTailorId: tailorId,
      assignedTailorName: tailorName,
      assignedAt: now,
      status: order.status === 'pending' ? 'assigned' : order.status,
      assignmentHistory: [
        ...history,
        { id: `ASN-${now}`, tailorId, tailorName, assignedAt: now, createdAt: now },
      ],
    },
    {
      type: 'tailor_assignment',
      title: `Assigned to ${tailorName}`,
      details: { tailorId, tailorName },
    },
  );
}
