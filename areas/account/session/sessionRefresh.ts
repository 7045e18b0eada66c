/*
 * Asks the server about a session and, once renewal is due, gets a new token and has it verified
 * before handing it back. Nothing is stored here: the caller takes over the new session. Failures
 * become results too: `doubtful` makes the caller validate again, `none` leaves things as they
 * are.
 */
import { sessionStatus } from '@/contract/sessionRenewal';
import type { VerifiedSession } from '@/server/access';
import { ask } from '@/server/ask';
import { serverNow } from '@/server/clock';
import { ServerRefusal } from '@/server/requestErrors';
import { renewIamDevice } from './iamDevice';
import { hasStoredExpiryPassed, verifySession } from './verifySession';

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
    const status = await ask(sessionStatus, {}, { token: session.token });
    if (!isCurrent()) return none;
    // Negated so that an unreadable date, which parses to NaN, also counts as doubtful.
    if (!(Date.parse(status.expiresAt) > serverNow())) return doubtful;
    if (!status.renewalDue) return none;

    const renewed = await renewIamDevice(session.userId, session.token, 'due');
    if (!renewed || !isCurrent()) return none;
    const next = { userId: session.userId, token: renewed.ast };
    const { expiresAt } = await verifySession(next);
    return { result: 'renewed', session: next, expiresAt };
  } catch (error) {
    if (!isCurrent()) return none;
    if (error instanceof ServerRefusal) return [401, 403].includes(error.status) ? doubtful : none;
    // Failures of `verifySession` are judged here too, since it turns refusals into other errors.
    return hasStoredExpiryPassed() ? doubtful : none;
  }
}
