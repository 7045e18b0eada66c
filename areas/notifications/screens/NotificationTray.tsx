/** Android shows notifications itself. */
export const NotificationTray = () => null;
