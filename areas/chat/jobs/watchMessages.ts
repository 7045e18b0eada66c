/*
 * Subscribes to a chat's message rows, for which it first needs the conversation's row id. If
 * either step fails, it starts over after a pause. `stop` holds whatever has to be undone at the
 * moment: nothing, the timer or the subscription.
 */
import { type WatchedRows, watchRows } from '@/server/watchRows';
import type { ChatRef } from '../chat.types';
import { rowIdOf } from '../keys/envelopes';

const retryPause = 5000;

/** Reports changes of a chat's messages. Returns the function that ends it. */
export function watchMessages(
  chat: ChatRef,
  handlers: Pick<WatchedRows, 'onChange' | 'onGap'>,
): () => void {
  let isActive = true;
  let stop = () => {};
  async function start() {
    try {
      const conversationId = await rowIdOf(chat);
      // The chat closed during the lookup and the earlier `stop` has already run, so nothing would
      // end a subscription made now.
      if (!isActive) return;
      stop = watchRows({
        name: `chatview_messages_${conversationId}`,
        tables: { ov_messages: `conversation_id=eq.${conversationId}` },
        ...handlers,
      });
    } catch (error) {
      console.warn('[ChatView] message realtime setup failed', error);
      if (!isActive) return;
      const timer = setTimeout(() => void start(), retryPause);
      stop = () => clearTimeout(timer);
    }
  }
  void start();
  return () => {
    isActive = false;
    stop();
  };
}
