import { supabase } from '@/server/client';
import { useAppStore } from '@/store/appStore';

/** Calls a procedure of the group service as the signed-in user, and passes its refusal on. */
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

/** The many operations that only name a conversation. */
export const forConversation =
  <Result = void>(procedure: `ov_${'group' | 'crypto'}_${string}`) =>
  (conversationId: string) =>
    call<Result>(procedure, { p_conversation_id: conversationId });

export const forSession =
  <Result = void>(procedure: `ov_${'group' | 'crypto'}_${string}`) =>
  (sessionId: string) =>
    call<Result>(procedure, { p_session_id: sessionId });

export const now = () => new Date().toISOString();

/** A limit that is missing, 0 or no number takes the usual one. */
export function limitOf(limit: unknown, usual: number, most: number): number {
  return Math.min(most, Math.max(1, Math.trunc(Number(limit) || usual)));
}

export function wholeNumber(value: unknown): number {
  const number = Math.floor(Number(value));
  return number > 0 ? number : 0;
}
