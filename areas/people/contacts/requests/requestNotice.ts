/*
 * Dismisses contact-request notifications on this phone; type and sender must both match, so those
 * of other people stay.
 */
import { notifications } from '@/platform/notifications/notifications';
import { pushText, pushType } from '@/server/pushFields';

/** Dismisses the notification of an answered request. */
export async function dismissRequestNotice(sender: string): Promise<void> {
  await notifications.dismissWhere(
    (push) => pushType(push) === 'contact_request' && pushText(push, 'sender') === sender,
  );
}
