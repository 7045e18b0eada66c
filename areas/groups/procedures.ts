import { supabase } from '@/server/client';
import { useAppStore } from '@/store/appStore';

/** Calls a group procedure as the signed-in user. Rejects with the server's error. */
export async function call<Result = void>(
  procedure: `ov_${'group' | 'crypto'}_${string}`,
  given: Record<`p_${string}`, unknown>,
): Promise<Result> {
  const p_session_token = useAppStore.getState().user?.apiSessionToken;
  if (!p_session_token) throw new Error('Orvanta session is required');
  const { data, error } = await supabase.rpc(procedure, { p_session_token, ...given });
  if (error) throw error;
  return data as Result;
}

/** For procedures whose only argument is a conversation. */
export const forConversation =
  <Result = void>(procedure: `ov_${'group' | 'crypto'}_${string}`) =>
  (conversationId: string) =>
    call<Result>(procedure, { p_conversation_id: conversationId });

export const forSession =
  <Result = void>(procedure: `ov_${'group' | 'crypto'}_${string}`) =>
  (sessionId: string) =>
    call<Result>(procedure, { p_session_id: sessionId });

export const now = () => new Date().toISOString();

/** Uses the default for a missing or invalid limit. */
export function limitOf(limit: unknown, defaultLimit: number, max: number): number {
  return Math.min(max, Math.max(1, Math.trunc(Number(limit) || defaultLimit)));
}

export function wholeNumber(value: unknown): number {
  const number = Math.floor(Number(value));
  return number > 0 ? number : 0;
}
