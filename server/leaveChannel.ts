import type { RealtimeChannel } from '@supabase/supabase-js';

import { supabase } from './client';

/** Ends a channel and what was listened to on it. One that can't be left any more is gone already. */
export function leaveChannel(channel: RealtimeChannel): void {
  supabase.removeChannel(channel).catch(() => {});
}
