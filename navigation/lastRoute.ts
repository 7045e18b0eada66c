import { HOME_PATH, isMainRoute } from './routePath';
import { lastRouteKey } from './storedKeys';

/** Never fails: losing the route costs one tap. */
export async function rememberLastRoute(path: string): Promise<void> {
  if (isMainRoute(path)) await lastRouteKey.set(path).catch(() => {});
}

/** The last route, or Home. The wallet needs a valid session. */
export async function readLastRoute(isAdmitted: boolean): Promise<string> {
  const path = await lastRouteKey.get().catch(() => null);
  const isAllowed =
    path !== null && isMainRoute(path) && (isAdmitted || !path.startsWith('/cofra'));
  return isAllowed ? path : HOME_PATH;
}
