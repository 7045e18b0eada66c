/*
 * Shows the app's notices through expo-notifications and hands back what people do with them, as
 * taps or as presses of a quick action. Both arrive as the same kind of response, and
 * quickActionOf tells them apart: onQuickAction follows those that name a quick action, while
 * onTap and takeMissedTap take the others. Whichever accepts a response clears the last one that
 * Expo remembers, so that takeMissedTap doesn't deliver it again. The buttons that show asks for
 * in a chat's notice come from the category that onQuickAction sets up.
 */
import * as Notifications from 'expo-notifications';
import * as TaskManager from 'expo-task-manager';

import { outliveScreen } from '../app/backgroundWork';
import type {
  Notice,
  NoticePermission,
  Notifications as PhoneNotifications,
  TappedNotice,
} from './notifications.types';
import { quickActions } from './quickActions';

const { AndroidImportance, AndroidNotificationPriority, AndroidNotificationVisibility } =
  Notifications;

const importances = { high: AndroidImportance.HIGH, max: AndroidImportance.MAX };

/** Under these names Android knows the quick actions, and what runs them. */
const chatCategory = 'chat';
/**
 * Defining and registering the task must use the same name, as Android finds the code to run by
 * it.
 */
const backgroundTask = 'OrvantaQuickActions';

/**
 * Undefined for a tap on the notice itself, whose identifier equals none of the operations.
 */
const quickActionOf = ({ actionIdentifier }: Notifications.NotificationResponse) =>
  quickActions.find(({ operation }) => operation === actionIdentifier)?.operation;

/** A task gets the data as they were stored, in a text. */
function dataOf(content: Notifications.NotificationContent): Notice['data'] {
  // Where the text exists it wins over content.data: '{"a":1}' becomes { a: 1 }. Malformed text
  // throws.
  const stored = 'dataString' in content ? content.dataString : null;
  return typeof stored === 'string' ? JSON.parse(stored) : (content.data ?? {});
}

const noticeOf = ({ request }: Notifications.Notification): Notice => {
  const { identifier, content, trigger } = request;
  // Without a trigger that names a channel, channelId is "". isChat is fixed, as show gives the
  // quick actions to chats only.
  return {
    id: identifier,
    channelId: (trigger && 'channelId' in trigger && trigger.channelId) || '',
    title: content.title ?? '',
    body: content.body ?? '',
    subtitle: content.subtitle ?? undefined,
    data: dataOf(content),
    isChat: true,
  };
};

/**
 * The date is part of the id because a later notice may reuse the identifier: "a" delivered at 5
 * and again at 9 gives "a 5" and "a 9".
 */
const tapOf = ({ notification }: Notifications.NotificationResponse): TappedNotice => ({
  data: notification.request.content.data ?? {},
  id: `${notification.request.identifier} ${notification.date}`,
});

const permissionOf = (status: Notifications.NotificationPermissionsStatus): NoticePermission => ({
  isGranted: status.granted,
  canAsk: status.canAskAgain !== false,
});

export const notifications: PhoneNotifications = {
  showInForeground() {
    // Without a handler, Expo doesn't show notices that arrive while the app is in front.
    Notifications.setNotificationHandler({
      handleNotification: async () => ({
        shouldShowBanner: true,
        shouldShowList: true,
        shouldPlaySound: true,
        shouldSetBadge: true,
      }),
    });
  },

  // Android keeps the sound, vibration and importance of a channel that exists already, so
  // changing them here takes effect only under a new id.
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

  async show({ id, channelId, title, subtitle, body, data, isChat, isSilent }) {
    // A trigger with nothing but a channel delivers at once.
    await Notifications.scheduleNotificationAsync({
      identifier: id,
      content: {
        title,
        subtitle,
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
      // A notice without data is judged as {}. The removals run one after another, so one that
      // rejects leaves the rest in place.
      if (!fits(request.content.data ?? {})) continue;
      await Notifications.dismissNotificationAsync(request.identifier);
    }
  },

  async dismissAll() {
    // Both calls start together, and the failure of one neither stops the other nor rejects.
    await Promise.allSettled([
      Notifications.dismissAllNotificationsAsync(),
      Notifications.cancelAllScheduledNotificationsAsync(),
    ]);
  },

  onTap(handler) {
    const subscription = Notifications.addNotificationResponseReceivedListener((response) => {
      // Leaves the response uncleared, for the listener of onQuickAction.
      if (quickActionOf(response)) return;
      Notifications.clearLastNotificationResponse();
      handler(tapOf(response));
    });
    return () => subscription.remove();
  },

  // Call it once: nothing here ends the subscription, and a second listener would follow each
  // press again.
  onQuickAction(handler) {
    const follow = async (response: Notifications.NotificationResponse) => {
      const action = quickActionOf(response);
      if (!action) return;
      Notifications.clearLastNotificationResponse();
      const { notification, userText = '' } = response;
      // Stays equal when the task and the listener report one press, so the handler can drop the
      // repeat. A reply "ok" to notice "c7" of date 1000 gives "c7 1000 chat_reply ok"; the text
      // keeps two different replies apart.
      const id = [notification.request.identifier, notification.date, action, userText].join(' ');
      const press = { notice: noticeOf(notification), action, reply: userText, id };
      await outliveScreen(() => handler(press));
    };
    // Android runs the task while the app is away, and may call the listener as well.
    TaskManager.defineTask<Notifications.NotificationTaskPayload>(backgroundTask, ({ data }) =>
      'actionIdentifier' in data ? follow(data) : Promise.resolve(),
    );
    // A failure is only logged, since the listener below still serves the open app.
    Notifications.registerTaskAsync(backgroundTask).catch((error) =>
      console.warn('[Notifications] quick actions only work in the open app:', error),
    );
    Notifications.addNotificationResponseReceivedListener((response) => void follow(response));
    // The operation doubles as the button's identifier, which is what quickActionOf looks for.
    // Only the reply opens a text field; the others leave userText at "".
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
    return tapOf(response);
  },
};
