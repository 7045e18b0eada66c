import { supabase } from '@/server/client';
import { serverNow } from '@/server/clock';

export type ChatActivity = 'typing' | 'recording' | 'uploading';

/** A person's activity in a conversation, valid until `expires_at`. */
export interface TypingStateRow {
  conversation_id: string;
  user_id: string;
  is_typing: boolean;
  activity_type: ChatActivity;
  expires_at: string;
  updated_at: string;
  /** The time when it was read; with the activity unless that is typing. */
  value: number | { type: ChatActivity; at: number };
}

/** `true` or a time means typing; without an activity it means idle. */
export type TypingState = boolean | number | { type?: string } | null | undefined;

/** How long each activity stays valid, in milliseconds. */
const lifetimes = new Map<string, number>([
  ['typing', 6000],
  ['recording', 15_000],
  ['uploading', 15_000],
]);

function activityOf(state: TypingState): string {
  if (typeof state === 'object') return state?.type ?? 'idle';
  return Number(state) > 0 ? 'typing' : 'idle';
}

export async function setTypingState(
  conversationId: string,
  userId: string,
  state: TypingState,
): Promise<void> {
  if (!conversationId || !userId) return;
  const activity = activityOf(state);
  const lifetime = lifetimes.get(activity);
  const now = serverNow();
  const { error } = await supabase.from('typing').upsert(
    {
      conversation_id: conversationId,
      user_id: userId,
      is_typing: activity === 'typing',
      activity_type: lifetime ? activity : 'idle',
      expires_at: new Date(now + (lifetime ?? 0)).toISOString(),
      updated_at: new Date(now).toISOString(),
    },
    { onConflict: 'conversation_id,user_id' },
  );
  if (error) throw error;
}

/** Everyone who is active in the conversation, including the signed-in person. */
export async function listTypingStates(conversationId: string): Promise<TypingStateRow[]> {
  if (!conversationId) return [];
  const now = serverNow();
  const { data, error } = await supabase
    .from('typing')
    .select('conversation_id,user_id,is_typing,activity_type,expires_at,updated_at')
    .eq('conversation_id', conversationId)
    .neq('activity_type', 'idle')
    .gt('expires_at', new Date(now).toISOString())
    .overrideTypes<Omit<TypingStateRow, 'value'>[]>();
  if (error) throw error;
  return data.map((row) => ({
    ...row,
    value: row.activity_type === 'typing' ? now : { type: row.activity_type, at: now },
  }));
}
