/*
 * Checks a session against the server and against the stored account, which is read afresh on each
 * call.
 */
import { IS_ORVANTA_PRODUCTION } from '@/config/environment';
import { sessionOwner } from '@/contract/sessionRenewal';
import type { VerifiedSession } from '@/server/access';
import { serverNow } from '@/server/clock';
import { runProcedure } from '@/server/runProcedure';
import { useAppStore } from '@/store/appStore';
import { verifyStartupSession } from './startupSession';

export const askOwner = (token: string, signal?: AbortSignal) =>
  runProcedure(sessionOwner, {}, { token, signal });

export const verifySession = ({ userId, token }: VerifiedSession) =>
  verifyStartupSession({
    sessionToken: token,
    userId,
    development: !IS_ORVANTA_PRODUCTION,
    resolveIdentity: (signal) => askOwner(token, signal),
  });

/** False once the account has changed to another session; ask after each await. */
export function isStoredSession({ userId, token }: VerifiedSession): boolean {
  const { user } = useAppStore.getState();
  // Without a user the token side is undefined and equals no string, so the result is false.
  return (user?.ovUserId?.trim() ?? '') === userId && user?.apiSessionToken?.trim() === token;
}

/**
 * A missing or unreadable expiry parses to NaN, which makes the comparison false: an unknown
 * expiry doesn't count as passed.
 */
export const hasStoredExpiryPassed = (): boolean =>
  Date.parse(useAppStore.getState().user?.apiSessionExpiresAt ?? '') <= serverNow();
