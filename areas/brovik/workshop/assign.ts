/*
 * Empties the typed tailor before it waits for the assignment, and puts the same values back if
 * that fails, so nobody has to type them again.
 */
import { assignTailor } from '../orders/statuses';
import { workspaceAlert } from '../workspace/alerts';
import type { Workspace } from '../workspace/workspace.types';
import { assignment } from './staff';

const nobody = { tailorName: '', tailorId: '' };

/** Gives an order to whom the fields of the production queue name, and empties these. */
export async function assignTypedTailor(workspace: Workspace, orderId: string): Promise<void> {
  const typed = assignment.of(workspace);
  // Either a name or an id is enough; spaces alone count as empty.
  if (!typed.tailorName.trim() && !typed.tailorId.trim()) {
    workspaceAlert(
      workspace,
      'info',
      'Assign / Reassign Tailor',
      'Enter tailor details, then tap Assign on any production job card.',
    );
    return;
  }
  assignment.change(workspace, nobody);
  const isAssigned = await assignTailor(workspace, orderId, typed);
  if (!isAssigned) assignment.change(workspace, typed);
}
