import * as Notifications from 'expo-notifications';

import type { NoticePermission, Notifications as PhoneNotifications } from './notifications.types';

const { AndroidImportance, AndroidNotificationPriority, AndroidNotificationVisibility } =
  Notifications;

const importances = { high: AndroidImportance.HIGH, max: AndroidImportance.MAX };

const permissionOf = (status: Notifications.NotificationPermissionsStatus): NoticePermission => ({
  isGranted: status.granted,
  canAsk: status.canAskAgain !== false,
});

export const notifications: PhoneNotifications = {
  showInForeground() {
    Notifications.setNotificationHandler({
      handleNotification: async () => ({
        shouldShowBanner: true,
        shouldShowList: true,
        shouldPlaySound: true,
        shouldSetBadge: true,
      }),
    });
  },

  async createChannel({ id, name, importance, vibration, isSilent, bypassesDoNotDisturb }) {
    await Notifications.setNotificationChannelAsync(id, {
      name,
      importance: importances[importance],
      vibrationPattern: vibration,
      lockscreenVisibility: AndroidNotificationVisibility.PUBLIC,
      sound: isSilent ? null : 'default',
      bypassDnd: bypassesDoNotDisturb ?? false,
    });
  },

  readPermission: async () => permissionOf(await Notifications.getPermissionsAsync()),
  askPermission: async () => permissionOf(await Notifications.requestPermissionsAsync()),

  async show({ id, channelId, title, body, data }) {
    await Notifications.scheduleNotificationAsync({
      identifier: id,
      content: {
        title,
        body,
        data,
        sound: 'default',
        priority: AndroidNotificationPriority.HIGH,
      },
      trigger: { channelId },
    });
  },

  dismiss: (id) => Notifications.dismissNotificationAsync(id),

  async dismissWhere(fits) {
    for (const { request } of await Notifications.getPresentedNotificationsAsync()) {
      if (!fits(request.content.data ?? {})) continue;
      await Notifications.dismissNotificationAsync(request.identifier);
    }
  },

  async dismissAll() {
    await Promise.allSettled([
      Notifications.dismissAllNotificationsAsync(),
      Notifications.cancelAllScheduledNotificationsAsync(),
    ]);
  },

  onTap(handler) {
    const subscription = Notifications.addNotificationResponseReceivedListener((response) => {
      Notifications.clearLastNotificationResponse();
      handler(response.notification.request.content.data ?? {});
    });
    return () => subscription.remove();
  },

  async takeMissedTap() {
    const response = Notifications.getLastNotificationResponse();
    if (!response) return null;
    Notifications.clearLastNotificationResponse();
    const { date, request } = response.notification;
    return { data: request.content.data ?? {}, shownAt: date || 0 };
  },
};
