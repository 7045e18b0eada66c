/*
 * Keeps this phone's chat notifications in step with memberships that change on the server. Each
 * changed row is handled as it comes; after a gap, the memberships read within the last week are
 * fetched and go through the same `dismiss`. The cached conversation list turns a row's id into
 * the reference that the notices are filed under.
 */
import { dismissChatNotices } from '@/areas/chat/dismissNotices';
import { loadMemberships } from '@/areas/messages/memberships';
import {
  type ConversationMemberRow,
  unreadCountOf,
} from '@/areas/messages/repositories/conversationRecords';
import { listReadMemberships } from '@/areas/messages/repositories/conversationsRepository';
import { isoTime, timeOf } from '@/base/fields';
import { serverNow } from '@/server/clock';
import { listCache } from './onPhone/listCache';
import { counterpartOf, isGroup, messagesKeyOf } from './records';

type ReadMembership = Pick<ConversationMemberRow, 'conversation_id' | 'last_read_at'>;

/** Older notices are rarely still there. In milliseconds. */
const week = 7 * 24 * 60 * 60 * 1000;

/**
 * Dismisses the notifications of chats that the person has read on another phone, and of groups that they are
 * no longer in. Returns the function that ends it.
 */
export function followReadChats(owner: string): () => void {
  async function dismiss(read: readonly ReadMembership[]): Promise<void> {
    // With nothing read, the cache needn't be loaded.
    const listed = read.length ? await listCache.load(owner) : [];
    for (const { conversation_id: id, last_read_at: readAt } of read) {
      const chat = listed.find(({ supabaseId }) => supabaseId === id);
      // Without a time of reading there is no telling which notices are old, and a chat that isn't
      // in the cache has no reference.
      if (!chat || !readAt) continue;
      const reference = {
        isGroup: isGroup(chat),
        uid: messagesKeyOf(chat),
        ovUserId: counterpartOf(owner, chat),
      };
      // The time is passed along because messages may have come after the reading.
      await dismissChatNotices(reference, timeOf(readAt));
    }
  }
  const warn = (error: unknown) =>
    console.warn('[Notifications] notices of chats that were read elsewhere stay', error);
  const catchUp = () =>
    void listReadMemberships(owner, isoTime(serverNow() - week))
      .then(dismiss)
      .catch(warn);
  return loadMemberships(owner, {
    onChange(row) {
      // While anything is unread, the notices stay.
      if (!row || unreadCountOf(row)) return;
      const { conversation_id: id, last_read_at: readAt, member_status: status } = row;
      // A former group may be gone from the list, so its id is used directly, and no time is
      // given.
      if (status && status !== 'active') {
        dismissChatNotices({ isGroup: true, uid: String(id) }).catch(warn);
      }
      // A missing time becomes "", which `dismiss` skips.
      dismiss([{ conversation_id: String(id), last_read_at: String(readAt ?? '') }]).catch(warn);
    },
    onGap: catchUp,
  });
}
