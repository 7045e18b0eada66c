import { singleFlight } from '@/base/async';
import { currentUser } from '@/contract/sessionRenewal';
import { runProcedure } from '@/server/runProcedure';

export class SessionEnded extends Error {
  constructor() {
    super('Your Orvanta session has expired. Sign in again.');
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
