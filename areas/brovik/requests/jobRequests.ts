import type { BrovikJobRequest } from '../records/work/jobRequests';
import { listIncomingJobRequests, listSentJobRequests } from '../records/work/jobRequests';
import { listBrovikRelayAttachmentsForRequest } from '../records/work/relayAttachments';
import { isBusiness, isClient } from '../workspace/frame';
import { loader } from '../workspace/jobs';
import { slice } from '../workspace/slices';
import { receivePictures } from '../workspace/telling/receivedPictures';
import type { Workspace } from '../workspace/workspace.types';
import { isNewRequest } from './stages';

interface JobRequests {
  /** What clients ask of the business, also to buy a garment. The latest change comes first. */
  jobRequests: BrovikJobRequest[];
  /** What the person has asked of tailors. */
  sentRequests: BrovikJobRequest[];
  /** Requests that came in since the business looked at them last. */
  incomingOrdersBadge: number;
}

export const jobRequests = slice<JobRequests>(
  'jobRequests',
  () => ({
    jobRequests: [],
    sentRequests: [],
    incomingOrdersBadge: 0,
  }),
  ['jobRequests', 'sentRequests', 'incomingOrdersBadge'],
);

/** Without those that the business has dealt with meanwhile, coming from a notice or on another phone. */
export const newRequestCount = ({ jobRequests: all, incomingOrdersBadge }: JobRequests): number =>
  Math.min(incomingOrdersBadge, all.filter(isNewRequest).length);

/** Live changes usually come earlier. In milliseconds. */
const interval = 60_000;

const failure = 'The requests could not be loaded.';

export const incomingRequestsLoader = loader({
  what: 'incoming requests',
  inputs: (workspace) => isBusiness(workspace) && [],
  load: ({ me }) => listIncomingJobRequests(me),
  take(workspace, loaded) {
    jobRequests.change(workspace, (now) => {
      const known = new Set(now.jobRequests.map(({ id }) => id));
      const added = loaded.filter((each) => !known.has(each.id) && isNewRequest(each));
      return {
        jobRequests: loaded,
        incomingOrdersBadge: now.incomingOrdersBadge + added.length,
      };
    });
    void receivePictures(workspace, loaded, listBrovikRelayAttachmentsForRequest);
  },
  failure,
  watch: ({ me }) => ({ brovik_job_requests: `receiver_uid=eq.${me}` }),
  every: interval,
});

export const sentRequestsLoader = loader({
  what: 'sent requests',
  inputs: (workspace) => isClient(workspace) && [],
  load: ({ me }) => listSentJobRequests(me),
  take: (workspace, sentRequests) => jobRequests.change(workspace, { sentRequests }),
  failure,
  watch: ({ me }) => ({ brovik_job_requests: `sender_uid=eq.${me}` }),
  every: interval,
});

/** Shows a request as the server has just stored it, on the side that the person is on. */
export function showRequest(workspace: Workspace, stored: BrovikJobRequest): void {
  const withStored = (list: BrovikJobRequest[]) =>
    list.some(({ id }) => id === stored.id)
      ? // The client's picture comes with the list.
        list.map((each) =>
          each.id === stored.id
            ? { ...stored, fromPhoto: stored.fromPhoto || each.fromPhoto }
            : each,
        )
      : [stored, ...list];
  jobRequests.change(workspace, (now) =>
    stored.senderUid === workspace.me
      ? { sentRequests: withStored(now.sentRequests) }
      : { jobRequests: withStored(now.jobRequests) },
  );
}

export const hideIncomingRequest = (workspace: Workspace, id: string): void =>
  jobRequests.change(workspace, (now) => ({
    jobRequests: now.jobRequests.filter((request) => request.id !== id),
  }));

export const incomingRequestOf = (workspace: Workspace, id: string): BrovikJobRequest | undefined =>
  jobRequests.of(workspace).jobRequests.find((request) => request.id === id);
