import type { Fields } from '@/base/fields';
import { supabase } from './client';
import { leaveChannel } from './leaveChannel';

interface WatchedRows {
  /** What the channel's name begins with. A random end keeps apart two that follow each other. */
  name: string;
  tables: readonly string[];
  /** Of rows with this conversation id. */
  conversationId: string;
  onChange: (event: string, row: Fields, table: string) => void;
  /** Changes may have been missed: the connection is new, or out of order. */
  onGap?: () => void;
}

const retryAfter = 750;

/** Follows the rows of a conversation. Returns the function that ends it. */
export function watchRows(watched: WatchedRows): () => void {
  const { name, tables, conversationId, onChange, onGap } = watched;
  let isActive = true;
  let retry: ReturnType<typeof setTimeout> | undefined;
  let channel = open();

  function open() {
    const opened = supabase.channel(`${name}_${Math.random().toString(36).slice(2)}`);
    for (const table of tables) {
      const filter = `conversation_id=eq.${conversationId}`;
      opened.on(
        'postgres_changes',
        { event: '*', schema: 'public', table, filter },
        ({ eventType, new: row }) => {
          if (isActive) onChange(eventType, row, table);
        },
      );
    }
    return opened.subscribe((status) => {
      if (!isActive) return;
      clearTimeout(retry);
      if (status === 'SUBSCRIBED') return onGap?.();
      // The client library joins again by itself, but not after a channel was closed.
      retry = setTimeout(() => {
        if (status === 'CLOSED') channel = open();
        else onGap?.();
      }, retryAfter);
    });
  }

  return () => {
    isActive = false;
    clearTimeout(retry);
    leaveChannel(channel);
  };
}
