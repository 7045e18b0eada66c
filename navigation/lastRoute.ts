import { HOME_PATH, isMainRoute } from './routePath';
import { lastRouteKey } from './storedKeys';

/** Losing a route costs one tap, so a failed write is nothing to speak of. */
export async function rememberLastRoute(path: string): Promise<void> {
  if (isMainRoute(path)) await lastRouteKey.set(path).catch(() => {});
}

/** Where the person was last, or Home. The wallet opens only with a session that works. */
export async function readLastRoute(isAdmitted: boolean): Promise<string> {
  const path = await lastRouteKey.get().catch(() => null);
  const isAllowed =
    path !== null && isMainRoute(path) && (isAdmitted || !path.startsWith('/cofra'));
  return isAllowed ? path : HOME_PATH;
}
