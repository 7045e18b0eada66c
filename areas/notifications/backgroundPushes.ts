import { takeCallEnd } from '@/areas/calls/endedPush';
import { persistAcceptedContactFromNotification } from '@/areas/people/contacts/requests/acceptedPush';
import { showChatNotice } from '@/platform/notifications/chatNotifications';
import type { PushMessage } from '@/platform/notifications/push.types';
import { isChatType, isForUser, pushType } from '@/server/pushFields';
import { acknowledgeDeliveredMessage } from './delivery';
import { chatNoticeOf } from './pushNotice';
import { readSignedInUser } from './signedInUser';

/**
 * Handles a push while the app is in the background. Never fails: Android may end the app for that.
 */
export async function handleBackgroundPush({ data }: PushMessage): Promise<void> {
  const type = pushType(data);
  console.info('Background FCM:', type || 'unknown');
  try {
    const user = await readSignedInUser();
    if (!user || !isForUser(user.ovUserId, data)) return;
    if (type === 'contact_request_accepted') await persistAcceptedContactFromNotification(data);
    if (type === 'incoming_call') {
      console.info('[Notifications] incoming call delegated to native full-screen call path');
    }
    // In parallel: the notification must not wait for a slow network.
    await Promise.all([
      acknowledgeDeliveredMessage(data, user.ovUserId),
      isChatType(type) && chatNoticeOf(user.ovUserId, data).then(showChatNotice),
      ['call_ended', 'call_missed', 'missed_call'].includes(type) && takeCallEnd(data),
    ]);
  } catch (error) {
    console.warn('[Notifications] background push failed:', error);
  }
}
