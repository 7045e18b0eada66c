import { notifications } from '@/platform/notifications/notifications';
import { pushText } from '@/server/pushFields';

/** Dismisses the notification of an answered invitation. */
export async function dismissInvitationNotice(id: string): Promise<void> {
  await notifications.dismissWhere((push) => pushText(push, 'invitation') === id);
}
