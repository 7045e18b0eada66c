/** Routes that exist only while the session is valid. */
export const onlineRoutes = [
  'kelbo-create-business',
  'cofra/funding',
  'staff-invitation',
  'tban',
  'in-app/index',
];

export const isOnlineRoute = (path: string): boolean =>
  onlineRoutes.some((name) => `/${name.replace(/\/index$/, '')}` === path);
