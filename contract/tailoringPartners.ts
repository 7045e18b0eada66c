import { procedure } from './procedures';

export const markSubletNotificationRead = procedure('brovik_mark_sublet_notification_read', {
  p_notification_id: 'text',
  p_business_uid: 'text',
}).returns<Record<string, unknown> | null>();

/** It is read, too. */
export const resolveSubletNotification = procedure('brovik_resolve_sublet_notification', {
  p_notification_id: 'text',
  p_business_uid: 'text',
}).returns<Record<string, unknown> | null>();
