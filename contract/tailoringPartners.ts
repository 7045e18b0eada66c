/*
 * Two calls that take the same pair of ids, a notification and a business. Resolving covers
 * reading too, so it needs no earlier `markSubletNotificationRead`.
 */
import { procedure } from './procedures';

export const markSubletNotificationRead = procedure('brovik_mark_sublet_notification_read', {
  p_notification_id: 'text',
  p_business_uid: 'text',
}).returns<Record<string, unknown> | null>();

/** Marks the notice as read and dealt with. */
export const resolveSubletNotification = procedure('brovik_resolve_sublet_notification', {
  p_notification_id: 'text',
  p_business_uid: 'text',
}).returns<Record<string, unknown> | null>();
