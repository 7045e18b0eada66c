import type { RealtimeChannel } from '@supabase/supabase-js';

import { supabase } from './client';

export interface KeptChannel {
  /** Changes when the channel is created again. */
  current(): RealtimeChannel;
  leave(): void;
}

const minPause = 750;
const maxPause = 30_000;

/**
 * Keeps a channel joined until `leave`. The client library rejoins after errors, but a channel that
 * the server has closed must be created again.
 *
 * `onStatus` runs whenever the channel is joined, and shortly after an error. Messages may have been
 * missed in both cases.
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
      // Fails only if the channel is already gone.
      supabase.removeChannel(channel).catch(() => {});
    },
  };
}
