/*
 * Keeps the text typed for each order's production note as a draft in the workspace, and turns it
 * into a stored note. Typing replaces one entry of the shared map; adding reads that entry, clears
 * it and hands `changeOrder` a longer list of notes. An audit event follows when that change has
 * succeeded.
 */
import type { Fields } from '@/base/fields';
import type { BrovikOrder } from '../records/work/orders';
import { slice } from '../workspace/slices';
import { sendCommandCenterAuditEvent } from '../workspace/telling/history';
import type { Workspace } from '../workspace/workspace.types';
import { changeOrder } from './changeOrder';
import { orderOf } from './orders';
import { orderInAudits } from './statuses';

/** What is being typed, by order. */
export const noteDrafts = slice('noteDrafts', () => ({ byOrder: {} as Record<string, string> }), [
  'byOrder',
]);

export const typeNote = (workspace: Workspace, orderId: string, text: string): void =>
  noteDrafts.change(workspace, ({ byOrder }) => ({ byOrder: { ...byOrder, [orderId]: text } }));

// Orders that an older version has kept may have none.
export const notesOf = ({ productionNotes = [] }: BrovikOrder): Fields[] => productionNotes;

export async function addProductionNote(workspace: Workspace, orderId: string): Promise<void> {
  const order = orderOf(workspace, orderId);
  const typed = noteDrafts.of(workspace).byOrder[orderId] ?? '';
  const note = typed.trim();
  if (!order || !note) return;
  const now = Date.now();
  const id = `NOTE-${now}`;
  // Cleared before the wait, so that whatever is typed while the order is being changed counts as
  // a new draft and isn't wiped afterwards.
  typeNote(workspace, orderId, '');
  const isAdded = await changeOrder(
    workspace,
    order,
    { productionNotes: [...notesOf(order), { id, note, createdAt: now }] },
    { type: 'production_note', title: 'Production note added', details: { message: note } },
  );
  if (!isAdded) {
    // Unless something else is being typed by now.
    if (!noteDrafts.of(workspace).byOrder[orderId]) typeNote(workspace, orderId, typed);
    return;
  }
  // Not awaited: the note has been accepted by now, and the caller needn't wait for the audit.
  void sendCommandCenterAuditEvent(workspace, 'production_note_added', 'Production note added', {
    ...orderInAudits(order),
    noteId: id,
    note,
    status: order.status,
  });
}
