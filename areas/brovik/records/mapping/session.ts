import { singleFlight } from '@/base/async';
import { currentUser } from '@/contract/sessionRenewal';
import { runProcedure } from '@/server/runProcedure';

/** The person is signed in no more, so nothing can be said of what they wanted. */
export class SessionEnded extends Error {
  constructor(message = 'Your Orvanta session has expired. Sign in again.') {
    super(message);
  }
}

/**
 * The database shows no rows to a session that has ended, and lets it write none. Neither must pass
 * for an answer.
 */
export const checkSession = singleFlight(async () => {
  const data = await runProcedure(currentUser, {});
  if (!data) throw new SessionEnded();
});
