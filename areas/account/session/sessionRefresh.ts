import type { VerifiedSession } from '@/server/access';
import { renewIamDevice } from './iamDevice';
import { fetchStatus, readJson, withStartupSignal } from './startupSession';
import { hasStoredExpiryPassed, iamStatusUrl, verifySession } from './verifySession';

const statusDeadline = 10_000;

type SessionRefresh =
  /** Valid, or unknown for now. */
  | { result: 'none' }
  /** The session may be invalid. */
  | { result: 'doubtful' }
  | { result: 'renewed'; session: VerifiedSession; expiresAt: string };

const none: SessionRefresh = { result: 'none' };
const doubtful: SessionRefresh = { result: 'doubtful' };

/** Renews a session shortly before it expires, and verifies the new one. */
export async function refreshSession(
  session: VerifiedSession,
  isCurrent: () => boolean,
): Promise<SessionRefresh> {
  try {
    const { response, status } = await readStatus(session);
    if (!isCurrent()) return none;
    if (response.status === 401 || response.status === 403) return doubtful;
    if (!response.ok || status.ok !== true) return none;
    if (!(Date.parse(String(status.expiresAt)) > Date.now())) return doubtful;
    if (status.renewalDue !== true) return none;

    const renewed = await renewIamDevice(session.userId, session.token, 'due');
    if (!renewed || !isCurrent()) return none;
    const next = { userId: session.userId, token: renewed.ast };
    const { expiresAt } = await verifySession(next);
    return { result: 'renewed', session: next, expiresAt };
  } catch {
    return hasStoredExpiryPassed() ? doubtful : none;
  }
}

const readStatus = ({ token }: VerifiedSession) =>
  withStartupSignal(statusDeadline, async (signal) => {
    const response = await fetchStatus(iamStatusUrl(), token, signal);
    return { response, status: await readJson(response) };
  });
