import { frame } from '../workspace/frame';
import type { WorkspaceRoom } from '../workspace/workspace.types';
import { bargains } from './bargains';
import { incomingRequestsLoader, jobRequests, sentRequestsLoader } from './jobRequests';
import { requestForm } from './requestForm';

export const requests: WorkspaceRoom = {
  slices: [jobRequests, bargains, requestForm],
  jobs: [incomingRequestsLoader, sentRequestsLoader],
  targets: {
    incoming_request: (workspace, id) => frame.change(workspace, { requestDetail: id }),
  },
};
