import { loadStoredMessages, upsertLocalMessages } from '@/areas/messages/localMessages';
import { localMessageServerIds } from '@/areas/messages/localRecord';
import { deletedContent } from '@/areas/messages/repositories/messagesRepository';
import { onMessagesRestored } from '@/areas/messages/restoredMessages';
import { persistent } from '@/base/async';
import { listDeletedMessages } from '@/contract/conversations';
import { notifications } from '@/platform/notifications/notifications';
import { pushText } from '@/server/pushFields';
import { runProcedure } from '@/server/runProcedure';
import { watchRows } from '@/server/watchRows';
import { deletionsKey } from '../storedKeys';
import { forgetDeleted } from './forgetDeleted';

/**
 * Deletes messages that were deleted for everyone: in closed chats and far back in open ones, too, and
 * whatever was deleted while this phone was offline. Returns the function that ends it.
 */
export function followDeletions(me: string): () => void {
  const { run, stop } = persistent(
    () => learnDeletions(me),
    '[ChatView] deleted messages could not be looked up',
  );
  const stopWatching = watchRows({
    name: `deleted_messages_${me}`,
    tables: { ov_deleted_messages: '' },
    onChange: run,
    onGap: run,
  });
  // A backup may bring back what has been deleted since.
  const stopListening = onMessagesRestored(async (owner) => {
    await deletionsKey.of(owner).remove();
    if (owner === me) void run();
  });
  return () => {
    stop();
    stopWatching();
    stopListening();
  };
}

export async function learnDeletions(me: string): Promise<void> {
  const lastTime = deletionsKey.of(me);
  const since = await lastTime.get();
  const { asked_at, deleted } = await runProcedure(listDeletedMessages, { p_since: since || null });
  await dismissNoticesOf(new Set(Object.values(deleted).flat()));
  for (const [conversationId, ids] of Object.entries(deleted)) {
    const known = new Set(ids);
    const stored = await loadStoredMessages(me, conversationId);
    const gone = stored.filter(
      (message) => !message.deleted && localMessageServerIds(message).some((id) => known.has(id)),
    );
    if (!gone.length) continue;
    await upsertLocalMessages(
      me,
      conversationId,
      gone.map((message) => ({ ...message, ...deletedContent, richDocument: null })),
    );
    await forgetDeleted({ me, conversationId }, gone);
  }
  // Unless a backup has come back meanwhile.
  await lastTime.change((now) => (now === since ? asked_at : ''));
}

/** Notifications show the words, too. */
async function dismissNoticesOf(deleted: ReadonlySet<string>): Promise<void> {
  if (!deleted.size) return;
  await notifications
    .dismissWhere((push) => deleted.has(pushText(push, 'deliveredMessage')))
    .catch((error) => console.warn('[ChatView] notifications could not be dismissed', error));
}
