import { type Fields, fieldsOf } from '@/base/fields';
import { supabase } from '@/server/client';
import { slice } from '../slices';
import { saveRecord } from '../unsent';
import type { UnsentKind, Workspace } from '../workspace.types';

interface NotificationInput {
  type?: string;
  title?: string;
  message?: string;
  /** The recipient, a client or a business. Without one, the notification stays on this phone. */
  clientUid?: string | null;
  clientPhone?: string;
  clientName?: string;
  /** Where it leads. */
  action?: Fields | null;
  /** Of the request, order, handshake, invoice or card. */
  sourceId?: string;
  priority?: 'normal' | 'high';
}

export interface BrovikNotification extends Required<NotificationInput> {
  id: string;
  status: string;
  /** In milliseconds. */
  createdAt: number;
  read: boolean;
  readAt?: number;
}

interface BrovikNotificationDelivery
  extends Omit<BrovikNotification, 'priority' | 'read' | 'readAt'> {
  notificationId: string;
}

const delivered = 'delivered_inside_orvanta';

/** What the workspace has told somebody or was told, newest first. */
export const notifications = slice(
  'notifications',
  () => ({
    notificationCenter: [] as BrovikNotification[],
    notificationDeliveryQueue: [] as BrovikNotificationDelivery[],
  }),
  ['notificationCenter', 'notificationDeliveryQueue'],
);

function markDelivered(workspace: Workspace, id: string): void {
  notifications.change(workspace, (now) => ({
    notificationCenter: now.notificationCenter.map((item) =>
      item.id === id ? { ...item, status: delivered } : item,
    ),
    notificationDeliveryQueue: now.notificationDeliveryQueue.map((item) =>
      item.notificationId === id ? { ...item, status: delivered } : item,
    ),
  }));
}

/**
 * Sent until the server has them. It tells people of its records by itself, but plans for pickup and delivery are
 * on this phone only.
 */
export const sentNotices: UnsentKind = {
  name: 'notice',
  refusal: 'Client not told',
  async save(workspace, notice) {
    try {
      await supabase.from('items').insert(notice).throwOnError();
      markDelivered(workspace, String(notice.id));
    } catch (error) {
      // The two have nothing to do with each other any more.
      if (fieldsOf(error).code !== 'PT404') throw error;
      console.warn('[BrovikManagerNative] nobody told', error);
    }
  },
};

/** Keeps what the recipient is told, and whether they could be reached inside Orvanta. Never fails. */
export async function createNotification(
  workspace: Workspace,
  input: NotificationInput,
): Promise<BrovikNotification> {
  const createdAt = Date.now();
  const notification: BrovikNotification = {
    type: 'general',
    title: 'Notification',
    message: '',
    clientUid: null,
    clientPhone: '',
    clientName: '',
    action: null,
    sourceId: '',
    priority: 'normal',
    ...input,
    id: `NOT-${createdAt}-${Math.random().toString(16).slice(2)}`,
    status: input.clientUid ? 'queued_for_orvanta' : 'local_or_sms_only',
    createdAt,
    read: false,
  };
  notifications.change(workspace, ({ notificationCenter }) => ({
    notificationCenter: [notification, ...notificationCenter],
  }));
  const { id, clientUid, priority: _priority, read: _read, ...told } = notification;
  if (!clientUid) return notification;
  const delivery = {
    ...told,
    id: `NDEL-${id}`,
    notificationId: id,
    clientUid,
    status: 'queued_for_client_orvanta',
  };
  notifications.change(workspace, ({ notificationDeliveryQueue }) => ({
    notificationDeliveryQueue: [delivery, ...notificationDeliveryQueue],
  }));
  try {
    const recipient = { parent_id: clientUid, owner_id: clientUid };
    const updatedAt = Date.now();
    const notice = { ...notification, ...recipient, status: delivered, updatedAt };
    await saveRecord(workspace, sentNotices, notice);
  } catch (error) {
    console.warn('[BrovikManagerNative] createNotification delivery failed', error);
  }
  return notification;
}
