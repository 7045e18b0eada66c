/*
 * Follows the pending login requests of the signed-in staff member and writes the answer back into
 * the request's document. `pendingLogins` opens the listener while the console is shown. An answer
 * goes through `runAction`, which writes the decision first and its audit entry after it. An
 * answered request no longer matches the listener's status filter, so nothing here has to take it
 * off the list.
 */
import { firstText } from '@/base/fields';
import { sbSupabase } from '@/server/documents';
import { useAppStore } from '@/store/appStore';
import type { ConsolePage } from '../consolePage';
import { type DocumentRow, liveList, newestFirst, rowsOf } from '../liveList';
import { runAction } from '../runAction';

/**
 * Empty when nobody is signed in: the listener then follows nothing, and an answer is refused as
 * incomplete.
 */
const ownId = () => useAppStore.getState().user?.ovUserId ?? '';

/** Staff who log in to the web console confirm it on their phone. */
const loginRequests = () => sbSupabase().collection('admin_login_requests');

export const ADMIN_LOGIN_REQUEST_STATUS = [
  'pending',
  'approved',
  'rejected',
  'expired',
  'cancelled',
] as const;

type Status = (typeof ADMIN_LOGIN_REQUEST_STATUS)[number];

export function listenForPendingAdminLoginRequests(
  staffUid: string,
  onList: (requests: DocumentRow[]) => void,
  onError: (error: unknown) => void,
): () => void {
  // The caller still gets a function to call at the end, but `onList` never runs.
  if (!staffUid) return () => {};
  return loginRequests()
    .where('staffUid', '==', staffUid)
    .where('status', '==', 'pending' satisfies Status)
    .onSnapshot(
      (found) => onList(rowsOf(found).sort(newestFirst)),
      (error) => {
        console.warn('[CommandCenter] admin login request listener failed:', error);
        onError(error);
      },
    );
}

/**
 * The id is read when the list opens, not when this module loads.
 */
export const pendingLogins = liveList<DocumentRow>(
  (onList, onError) => listenForPendingAdminLoginRequests(ownId(), onList, onError),
  'Could not load admin login requests',
);

interface Answer {
  requestId: string;
  staffUid: string;
}

/** The server accepts one answer, and only from the person who logs in. */
async function answer(
  { requestId, ...people }: Answer,
  status: 'approved' | 'rejected',
  reason?: { rejectReason: string },
): Promise<void> {
  // The key ends up in the message: an empty `approvedByUid` gives "approvedByUid is required".
  for (const [name, value] of Object.entries({ requestId, ...people })) {
    if (!value) throw new Error(`${name} is required`);
  }
  const now = new Date().toISOString();
  // The status also names its time field: "rejected" fills `rejectedAt`.
  const fields = { ...people, ...reason, status, [`${status}At`]: now, updatedAt: now };
  // Merging keeps the fields that are not named here, such as the email.
  await loginRequests()
    .doc(requestId)
    .set({ id: requestId, ...fields }, { merge: true });
}

export const approveAdminLoginRequest = (request: Answer & { approvedByUid: string }) =>
  answer(request, 'approved');

/**
 * The reason travels apart from the request, as an empty one would fail the check for required
 * values.
 */
export const rejectAdminLoginRequest = ({
  reason = '',
  ...request
}: Answer & { rejectedByUid: string; reason?: string }) =>
  answer(request, 'rejected', { rejectReason: reason });

export const emailOf = (request: DocumentRow) => firstText(request, 'email', 'staffEmail');

/**
 * `targetId` is also the key of the running task, so approving and rejecting one request cannot
 * overlap.
 */
const auditOf = (request: DocumentRow, staffUid: string) => ({
  targetType: 'admin_login_request',
  targetId: request.id,
  metadata: {
    staffUid,
    email: emailOf(request),
    deviceName: firstText(request, 'deviceName'),
    ipAddress: firstText(request, 'ipAddress'),
  },
});

export function approveLoginRequest(page: ConsolePage, request: DocumentRow): Promise<void> {
  // Read once, so that the write and its audit entry name the same person.
  const staffUid = ownId();
  return runAction(page, {
    write: () =>
      approveAdminLoginRequest({ requestId: request.id, staffUid, approvedByUid: staffUid }),
    audit: {
      ...auditOf(request, staffUid),
      action: 'admin_login_approved',
      summary: 'Approved Ridaviv Ozozaz login request from Orvanta device',
    },
    success: 'Ridaviv Ozozaz login approved ✓',
    failure: 'Approval failed',
  });
}

export function rejectLoginRequest(page: ConsolePage, request: DocumentRow): Promise<void> {
  const staffUid = ownId();
  return runAction(page, {
    write: () =>
      rejectAdminLoginRequest({
        requestId: request.id,
        staffUid,
        rejectedByUid: staffUid,
        reason: 'Rejected from Orvanta device',
      }),
    audit: {
      ...auditOf(request, staffUid),
      action: 'admin_login_rejected',
      summary: 'Rejected Ridaviv Ozozaz login request from Orvanta device',
    },
    success: 'Ridaviv Ozozaz login rejected',
    failure: 'Rejection failed',
  });
}
