import * as Notifications from 'expo-notifications';

import type {
  Notice,
  NoticePermission,
  Notifications as PhoneNotifications,
} from './notifications.types';
import { quickActions } from './quickActions';

const { AndroidImportance, AndroidNotificationPriority, AndroidNotificationVisibility } =
  Notifications;

const importances = { high: AndroidImportance.HIGH, max: AndroidImportance.MAX };

/** Under this name Android knows the quick actions. */
const chatCategory = 'chat';

const quickActionOf = ({ actionIdentifier }: Notifications.NotificationResponse) =>
  quickActions.find(({ operation }) => operation === actionIdentifier)?.operation;

const noticeOf = ({ request }: Notifications.Notification): Notice => {
  const { identifier, content, trigger } = request;
  return {
    id: identifier,
    channelId: (trigger && 'channelId' in trigger && trigger.channelId) || '',
    title: content.title ?? '',
    body: content.body ?? '',
    data: content.data ?? {},
    isChat: true,
  };
};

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

  async show({ id, channelId, title, body, data, isChat, isSilent }) {
    await Notifications.scheduleNotificationAsync({
      identifier: id,
      content: {
        title,
        body,
        data,
        sound: isSilent ? false : 'default',
        priority: AndroidNotificationPriority.HIGH,
        categoryIdentifier: isChat ? chatCategory : undefined,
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
      if (quickActionOf(response)) return;
      Notifications.clearLastNotificationResponse();
      handler(response.notification.request.content.data ?? {});
    });
    return () => subscription.remove();
  },

  onQuickAction(handler) {
    const follow = (response: Notifications.NotificationResponse) => {
      const action = quickActionOf(response);
      if (!action) return;
      Notifications.clearLastNotificationResponse();
      handler(noticeOf(response.notification), action, response.userText ?? '');
    };
    Notifications.addNotificationResponseReceivedListener(follow);
    // Android doesn't start the app for an action: one from before waits until something else does.
    const missed = Notifications.getLastNotificationResponse();
    if (missed) follow(missed);
    const actions = quickActions.map(({ operation, label }) => ({
      identifier: operation,
      buttonTitle: label,
      options: { opensAppToForeground: false },
      ...(operation === 'chat_reply' && {
        textInput: { submitButtonTitle: label, placeholder: label },
      }),
    }));
    Notifications.setNotificationCategoryAsync(chatCategory, actions).catch((error) =>
      console.warn('[Notifications] quick actions are missing:', error),
    );
  },

  async takeMissedTap() {
    const response = Notifications.getLastNotificationResponse();
    if (!response || quickActionOf(response)) return null;
    Notifications.clearLastNotificationResponse();
    const { date, request } = response.notification;
    return { data: request.content.data ?? {}, shownAt: date || 0 };
  },
};
