/*
 * Registers the slices, loaders and link targets of requests with the workspace.
 */
import { frame } from '../workspace/frame';
import { openOnceListed } from '../workspace/pendingTargets';
import type { WorkspaceRoom } from '../workspace/workspace.types';
import { bargains } from './bargains';
import {
  incomingRequestOf,
  incomingRequestsLoader,
  jobRequests,
  sentRequestsLoader,
} from './jobRequests';
import { requestForm } from './requestForm';

export const requests: WorkspaceRoom = {
  slices: [jobRequests, bargains, requestForm],
  jobs: [incomingRequestsLoader, sentRequestsLoader],
  targets: {
    // Both steps are functions, so the request is looked up when they are called, when it may have
    // been loaded, and its detail opens by id.
    business_incoming_orders: (workspace, id) =>
      openOnceListed(
        workspace,
        () => incomingRequestOf(workspace, id),
        () => frame.change(workspace, { requestDetail: id }),
      ),
  },
};
