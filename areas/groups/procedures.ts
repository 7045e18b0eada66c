import { type GroupProcedure, groupProcedures } from '@/contract/groupProcedures';
import { runProcedure } from '@/server/runProcedure';

/** For procedures whose only argument is a conversation. */
export const forConversation =
  <Result = void>(name: GroupProcedure) =>
  (conversationId: string) =>
    runGroup<Result>(name, { p_conversation_id: conversationId });

export const forSession =
  <Result = void>(name: GroupProcedure) =>
  (sessionId: string) =>
    runGroup<Result>(name, { p_session_id: sessionId });

/** Runs a group procedure as the signed-in user. Rejects with the server's error. */
export const runGroup = <Result = void>(
  name: GroupProcedure,
  given: Record<`p_${string}`, unknown>,
): Promise<Result> => runProcedure({ name, parameters: groupProcedures[name] }, given as never);

export const now = () => new Date().toISOString();

/** Uses the default for a missing or invalid limit. */
export function limitOf(limit: unknown, defaultLimit: number, max: number): number {
  return Math.min(max, Math.max(1, Math.trunc(Number(limit) || defaultLimit)));
}

export function wholeNumber(value: unknown): number {
  const number = Math.floor(Number(value));
  return number > 0 ? number : 0;
}
