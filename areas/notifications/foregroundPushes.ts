import { takeCallEnd } from '@/areas/calls/endedPush';
import { announceCall, INCOMING_CALL_TAG } from '@/areas/calls/pendingCall';
import { resolveMessageConversationId } from '@/areas/messages/repositories/messagesRepository';
import { persistAcceptedContactFromNotification } from '@/areas/people/contacts/requests/acceptedPush';
import { receiveRelationshipEvents } from '@/areas/people/relationships/relationshipEvents';
import type { Fields } from '@/base/fields';
import { chatOnScreen } from '@/navigation/chatOnScreen';
import { isPageInSight } from '@/navigation/pageInSight';
import { keepAwake } from '@/platform/app/keepAwake';
import { notifications } from '@/platform/notifications/notifications';
import type { PushMessage } from '@/platform/notifications/push.types';
import { isChatType, isForUser, pushText, pushType } from '@/server/pushFields';
import { useAppStore } from '@/store/appStore';
import { acknowledgeDeliveredMessage } from './delivery';
import { resolveEncryptedNotificationPreview } from './preview';
import { chatNoticeOf, noticeOf } from './pushNotice';

const maxRingTime = 60_000;

const endedRelationshipTypes = [
  'relationship_disconnected',
  'relationship_terminated',
  'counterpart_account_deleted',
];

/** Handles a push while the app is in front: updates the phone's data, then notifies the person. */
export async function handleForegroundPush(message: PushMessage, userId: string): Promise<void> {
  const { data } = message;
  const type = pushType(data);
  console.info('Foreground FCM:', type || 'unknown');
  if (!isForUser(userId, data)) return;
  if (type === 'contact_request_accepted') {
    await persistAcceptedContactFromNotification(data, userId);
  }
  // On failure the next poll gets these events.
  if (endedRelationshipTypes.includes(type))
    await receiveRelationshipEvents(userId).catch(() => {});
  await acknowledgeDeliveredMessage(data, userId);
  try {
    await present(message, userId);
  } catch (error) {
    console.warn('[Notifications] foreground local notification failed:', error);
  }
}

const presentations: Record<string, (push: Fields) => Promise<void>> = {
  call_ended: takeCallEnd,
  call_missed: takeCallEnd,
  missed_call: takeCallEnd,
  incoming_call: ring,
};

async function present({ data, title, body }: PushMessage, userId: string): Promise<void> {
  const type = pushText(data, 'type');
  if (Object.hasOwn(presentations, type)) return presentations[type]?.(data);
  if (!isChatType(type)) {
    const text = pushText(data, 'noticeText') || body || 'New notification';
    return notifications.show(noticeOf(data, title, text));
  }
  if (await isOnScreen(data)) return;
  const text = await resolveEncryptedNotificationPreview(data);
  await notifications.show(await chatNoticeOf(userId, data, title, text));
}

/**
 * True for messages of the chat that the person sees. It and the push may use different references for it.
 */
async function isOnScreen(push: Fields): Promise<boolean> {
  const shown = chatOnScreen.__ORVANTA_ACTIVE_CHAT__;
  const pushed = pushText(push, 'conversationToOpen');
  // A call may cover it, or a feature, which is beside the main app.
  if (!shown || !pushed || !isPageInSight()) return false;
  if (shown === pushed) return true;
  const ids = await Promise.all(
    [shown, pushed].map((id) => resolveMessageConversationId(id)),
  ).catch(() => [shown, pushed]);
  return ids[0] === ids[1];
}

async function ring(push: Fields): Promise<void> {
  keepAwake.hold(INCOMING_CALL_TAG).catch(() => {});
  // Releases the screen if the call ended before it could ring.
  setTimeout(() => {
    if (!useAppStore.getState().incomingCall) keepAwake.release(INCOMING_CALL_TAG).catch(() => {});
  }, maxRingTime);
  await notifications.dismissAll().catch(() => {});
  // It rings above whatever the person is doing, who stays there.
  announceCall(pushText(push, 'call'));
}
