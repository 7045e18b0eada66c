import type { RealtimeChannel } from '@supabase/supabase-js';

import { supabase } from './client';

export interface KeptChannel {
  /** The channel of this moment. */
  current(): RealtimeChannel;
  leave(): void;
}

const minPause = 750;
const maxPause = 30_000;

/**
 * Stays on a channel until it is left. After an error the client library joins it again by itself, but
 * one that the server has closed has to be created anew.
 *
 * `onStatus` hears of each time that the channel is joined, and soon after an error. Either way
 * something may have been missed.
 */
export function keepChannel(
  create: () => RealtimeChannel,
  onStatus: (isJoined: boolean) => void,
): KeptChannel {
  let isKept = true;
  let pause = minPause;
  let timer: ReturnType<typeof setTimeout> | undefined;
  let channel = join();

  function join(): RealtimeChannel {
    return create().subscribe((status) => {
      if (!isKept) return;
      clearTimeout(timer);
      if (status === 'SUBSCRIBED') {
        pause = minPause;
        return onStatus(true);
      }
      timer = setTimeout(() => {
        if (status !== 'CLOSED') return onStatus(false);
        pause = Math.min(2 * pause, maxPause);
        channel = join();
      }, pause);
    });
  }

  return {
    current: () => channel,
    leave() {
      isKept = false;
      clearTimeout(timer);
      // A channel that can't be left any more is gone already.
      supabase.removeChannel(channel).catch(() => {});
    },
  };
}
