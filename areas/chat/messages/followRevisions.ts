import { loadMemberships } from '@/areas/messages/memberships';
import { onMessagesRestored } from '@/areas/messages/restoredMessages';
import { persistent } from '@/base/async';
import { textOf } from '@/base/fields';
import { listChangedMessages } from '@/contract/conversations';
import { runProcedure } from '@/server/runProcedure';
import { revisionsKey } from '../storedKeys';
import { takeDeletions, takeEdits, takeEmptied } from './takeRevisions';

/**
 * Deletes and corrects what was deleted and edited elsewhere: in closed chats and far back in open ones,
 * too, and also what happened while this phone was offline. Returns the function that ends it.
 */
export function followRevisions(me: string): () => void {
  const { run, stop } = persistent(
    () => learnRevisions(me),
    '[ChatView] deleted and edited messages could not be looked up',
  );
  // A membership also changes with every message.
  let latest = '';
  const stopWatching = loadMemberships(me, {
    onChange(row) {
      const revisedAt = textOf(row?.revised_at);
      if (revisedAt <= latest) return;
      latest = revisedAt;
      void run();
    },
    onGap: run,
  });
  // A backup may bring back what has been deleted or corrected since.
  const stopListening = onMessagesRestored(async (owner) => {
    await revisionsKey.of(owner).remove();
    if (owner === me) void run();
  });
  return () => {
    stop();
    stopWatching();
    stopListening();
  };
}

async function learnRevisions(me: string): Promise<void> {
  const lastTime = revisionsKey.of(me);
  const since = await lastTime.get();
  const { asked_at, deleted, emptied, edited } = await runProcedure(listChangedMessages, {
    p_since: since || null,
  });
  await takeDeletions(me, deleted);
  await takeEmptied(me, emptied);
  const isAllRead = await takeEdits(me, edited);
  // Unless a backup has come back meanwhile.
  if (isAllRead) await lastTime.change((now) => (now === since ? asked_at : ''));
}
