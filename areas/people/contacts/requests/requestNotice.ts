import { notifications } from '@/platform/notifications/notifications';
import { pushText, pushType } from '@/server/pushFields';

/** An answered request is no news any more. */
export async function dismissRequestNotice(sender: string): Promise<void> {
  await notifications.dismissWhere(
    (push) => pushType(push) === 'contact_request' && pushText(push, 'sender') === sender,
  );
}
