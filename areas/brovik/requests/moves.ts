import { failureOf } from '@/base/failure';
import { type BrovikJobRequest, upsertBrovikJobRequest } from '../records/work/jobRequests';
import { workspaceAlert } from '../workspace/alerts';
import type { Workspace } from '../workspace/workspace.types';
import { showRequest } from './jobRequests';

/**
 * Stores a move of one side, made from the request as it was shown. The server refuses it, with words,
 * if the other side has moved meanwhile; the history of the bargain is the server's, too.
 */
export async function storeMove(
  workspace: Workspace,
  request: BrovikJobRequest,
  move: Partial<BrovikJobRequest>,
): Promise<BrovikJobRequest> {
  try {
    const stored = await upsertBrovikJobRequest(request.id, { ...request, ...move });
    if (!stored) throw new Error('This request has no number.');
    showRequest(workspace, stored);
    return stored;
  } catch (error) {
    // Shows what it looks like now.
    void workspace.refresh();
    throw error;
  }
}

/** Runs a step of the bargain. Returns whether it has worked, and otherwise says why not. */
export async function attempt(
  workspace: Workspace,
  failure: [title: string, message: string],
  step: () => Promise<unknown>,
): Promise<boolean> {
  try {
    await step();
    return true;
  } catch (error) {
    const [title, message] = failure;
    console.warn(`[BrovikManagerNative] ${title}`, error);
    workspaceAlert(workspace, 'error', title, failureOf(error, message).message);
    return false;
  }
}
