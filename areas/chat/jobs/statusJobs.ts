/*
 * Raises the status of the person's own messages as others receive and read them. Each round takes
 * the loaded own messages that have a server id, asks for receipts from the oldest unread one
 * onward, and passes on to `showAndSave` those whose status has risen. With nothing unread, no
 * request is made.
 */
import { listGroupReceiptSummary } from '@/areas/groups/groupService';
import type { LocalMessage, MessageStatus } from '@/areas/messages/records';
import { statusRank } from '@/areas/messages/status';
import { singleFlight } from '@/base/async';
import { isoTime } from '@/base/fields';
import { repeatInForeground } from '@/platform/app/repeatInForeground';
import { supabase } from '@/server/client';
import type { ChatSession } from '../chat.types';
import { rowIdOf } from '../keys/envelopes';
import { showAndSave } from '../messages/showAndSave';
import { mayParticipate } from '../status';
import type { ChatJob } from './runJobs';

const checkInterval = 6000;
const maxMessages = 100;
const maxGroupMessages = 120;

interface Receipt {
  status: MessageStatus;
  delivered_at?: string | null;
  read_at?: string | null;
}

/** Own messages that haven't been read, as far as this phone knows; oldest first. */
const unreadOwn = (own: readonly LocalMessage[]) =>
  own.filter(({ status }) => statusRank(status) < statusRank('read'));

/** What may have changed for own messages, the oldest of which nobody has read yet. */
async function fetchReceipts(
  chat: ChatSession,
  own: readonly LocalMessage[],
): Promise<Map<string, Receipt>> {
  const unread = unreadOwn(own);
  const [oldest] = unread;
  if (!oldest) return new Map();
  if (chat.isGroup) {
    // Groups are asked by count, not by time: everything from the oldest unread message to the
    // end. With 50 own messages and the oldest unread at index 45 that is 5; with 200 and index 10
    // it would be 190, cut to 120.
    const count = Math.min(own.length - own.indexOf(oldest), maxGroupMessages);
    const rows = await listGroupReceiptSummary(chat.conversationId, count);
    return new Map((rows ?? []).map((row) => [row.message_id, { status: row.aggregate_status }]));
  }
  // "delivered" is news only while some message is still "sent"; otherwise just "read" rows are
  // requested. Beyond 100 matches the earliest ones come back.
  const { data, error } = await supabase
    .from('ov_messages')
    .select('id,status,delivered_at,read_at')
    .eq('conversation_id', await rowIdOf(chat))
    .eq('sender_user_id', chat.me)
    .gte('sent_at', isoTime(oldest.ts))
    .in('status', unread.some(({ status }) => status === 'sent') ? ['delivered', 'read'] : ['read'])
    .order('sent_at')
    .limit(maxMessages);
  if (error) throw error;
  // A read time outweighs the status column: a "delivered" row with `read_at` counts as read.
  return new Map(
    data.map(({ id, ...row }) => [id, row.read_at ? { ...row, status: 'read' } : row]),
  );
}

async function refreshReceipts(chat: ChatSession, isCurrent: () => boolean): Promise<void> {
  const listOwn = () =>
    chat.shown.loaded().filter((one) => one.senderOvUserId === chat.me && one.supabaseId);
  const receipts = await fetchReceipts(chat, listOwn());
  if (!isCurrent()) return;
  // The list is taken anew because messages may have changed during the request. Comparing ranks
  // keeps a late answer from lowering a status.
  const raised = unreadOwn(listOwn()).flatMap((message) => {
    const receipt = receipts.get(message.supabaseId ?? '');
    const isNews = receipt && statusRank(receipt.status) > statusRank(message.status);
    return isNews ? [{ ...message, ...receipt }] : [];
  });
  await showAndSave(chat, raised);
}

/**
 * Polls the receipts of own messages. Groups have no change feed for them; in a direct chat this
 * makes up for lost events.
 */
export const ownReceipts: ChatJob = {
  inputs: (chat, now, online) => online && now.localLoaded && mayParticipate(chat, now) && [],
  start(chat, isCurrent) {
    // Errors end here, so a failed round leaves only a warning and a later one asks again.
    const refresh = singleFlight(() =>
      refreshReceipts(chat, isCurrent).catch((error) => {
        console.warn('[ChatView] receipt status fallback failed', error);
      }),
    );
    if (chat.isGroup) void refresh();
    return repeatInForeground(refresh, checkInterval);
  },
};
