/** Android shows notifications itself. */
export const NotificationTray = () => null;
export const NotificationPeek = () => null;
