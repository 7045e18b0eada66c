import { singleFlight } from '@/base/async';
import { sessionToken } from '@/server/sessionToken';
import { useAppStore } from '@/store/appStore';

interface JobSession {
  owner: string;
  isCurrent: () => boolean;
}

/**
 * Online work for the signed-in person. Calls during a run share its result. Without a session
 * `withoutSession` is returned. A run whose session has ended must check `isCurrent`.
 */
export function sessionJob<Result>(
  withoutSession: Result,
  run: (session: JobSession) => Promise<Result>,
): (owner: string) => Promise<Result> {
  let latest = { session: '', start: async () => withoutSession };
  return async (owner) => {
    const token = sessionToken();
    const isCurrent = () =>
      useAppStore.getState().user?.ovUserId === owner && sessionToken() === token;
    if (!owner || !token || !isCurrent()) return withoutSession;
    const session = `${owner}:${token}`;
    if (latest.session !== session) {
      latest = { session, start: singleFlight(() => run({ owner, isCurrent })) };
    }
    return latest.start();
  };
}
