import { keyValue } from '@/platform/storage/keyValue';
import { HOME_PATH, isMainRoute } from './routePath';

export const LAST_ROUTE_KEY = 'orvanta:lastRoute';

/** Losing a route costs one tap, so a failed write is nothing to speak of. */
export async function rememberLastRoute(path: string): Promise<void> {
  if (isMainRoute(path)) await keyValue.set(LAST_ROUTE_KEY, path).catch(() => {});
}

/** The next person starts at Home; so does the same one, whose last place was the way out. */
export const forgetLastRoute = (): Promise<void> => keyValue.remove(LAST_ROUTE_KEY).catch(() => {});

/** Where the person was last, or Home. The wallet opens only with a session that works. */
export async function readLastRoute(isAdmitted: boolean): Promise<string> {
  const path = await keyValue.get(LAST_ROUTE_KEY).catch(() => null);
  const isAllowed =
    path !== null && isMainRoute(path) && (isAdmitted || !path.startsWith('/cofra'));
  return isAllowed ? path : HOME_PATH;
}
