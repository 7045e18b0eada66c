/*
 * Sends a member's request for earlier conversation, and a manager's decision on such a request.
 * Both go through act, which shows an alert on failure, loads the group again on success and
 * returns which of the two it was. The confirming alert waits for that answer, so a failed call
 * isn't followed by a message of success.
 */
import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { decideGroupHistoryRequest, requestPastGroupConversation } from '../groupService';
import { act } from '../info/act';
import { refreshMembershipState } from '../info/membership';
import type { OpenGroup } from '../openGroup';
import type { GroupHistoryRequest } from '../records';

export async function requestPastConversation(group: OpenGroup): Promise<void> {
  const isSent = await act(
    group,
    {
      key: 'history',
      title: 'Past conversation',
      failure: 'Could not submit the history request.',
    },
    async () => {
      await requestPastGroupConversation(group.conversationId);
      // act loads the group's information again but not its membership state, where
      // can_request_history and latest_history_request are kept. Without this call they would stay
      // as they were before the request.
      await refreshMembershipState(group);
    },
  );
  if (!isSent) return;
  brovikAlertAlert(
    'History request sent',
    'The Group Owner or an Admin must approve the request before any earlier conversation becomes available.',
  );
}

/**
 * The reason goes to the server with the decision; title and text are shown to the person who
 * decided.
 */
const decisions = {
  approved: {
    reason: 'Approved for controlled device-to-device transfer',
    title: 'History request approved',
    text: 'No server archive is opened. An authorized participant device that still holds the approved history must transfer it securely to the requester.',
  },
  declined: {
    reason: 'Declined by group management',
    title: 'History request declined',
    text: 'The requester was not granted access to past conversation.',
  },
};

/** Grants everything that was asked for, or nothing. */
export async function decideHistoryRequest(
  group: OpenGroup,
  { request_id, requested_from_at, requested_to_at }: GroupHistoryRequest,
  approve: boolean,
): Promise<void> {
  const { reason, title, text } = decisions[approve ? 'approved' : 'declined'];
  // An approval repeats the requested ends unchanged. A refusal sends null for both, so that no
  // range goes along with it.
  const [from, to] = approve ? [requested_from_at, requested_to_at] : [null, null];
  const isDecided = await act(
    group,
    {
      key: request_id,
      title: 'Past conversation',
      failure: 'Could not decide this history request.',
    },
    () => decideGroupHistoryRequest(request_id, approve, from, to, reason),
  );
  if (isDecided) brovikAlertAlert(title, text);
}
