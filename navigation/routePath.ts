/**
 * The router's readable path leaves out the group of the tabs: "/comms". Everything that is stored
 * or compared names it: "/(tabs)/comms".
 */
export const HOME_PATH = '/(tabs)';

const tabs = ['comms', 'messages', 'calls', 'contacts', 'services', 'settings'];

/** The full form of a path in either form. */
export function routePathOf(path: string): string {
  if (path === '/' || path === '/index') return HOME_PATH;
  const [, first = ''] = path.split('/');
  return tabs.includes(first) ? HOME_PATH + path : path;
}

const mainRoutes = [HOME_PATH, '/cofra', '/services', '/chat', '/calls', '/contacts'];

/** Whether a path is one of those that the app opens again after a restart. */
export const isMainRoute = (path: string): boolean =>
  mainRoutes.some((route) => path.startsWith(route));
