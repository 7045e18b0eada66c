/**
 * The router reports "/comms", without the group of the tabs. Stored and compared paths include it:
 * "/(tabs)/comms".
 */
export const HOME_PATH = '/(tabs)';

const tabs = ['comms', 'messages', 'calls', 'contacts', 'services', 'settings'];

/** Accepts both forms. */
export function routePathOf(path: string): string {
  if (path === '/' || path === '/index') return HOME_PATH;
  const [, first = ''] = path.split('/');
  return tabs.includes(first) ? HOME_PATH + path : path;
}

const mainRoutes = [HOME_PATH, '/cofra', '/services', '/chat', '/calls', '/contacts'];

/** Whether the app reopens this path after a restart. */
export const isMainRoute = (path: string): boolean =>
  mainRoutes.some((route) => path.startsWith(route));
