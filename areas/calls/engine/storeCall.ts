import type { CallRecord } from '@/contract/calls';
import { isRefused } from '@/server/requestErrors';
import type { NewCall } from '../records/callRecord';
import { CallGlareCollisionError } from '../records/callsRepository';
import type { CallEngine } from './callEngine.types';

/** The server has a reason why this call may not be, at least now. */
export const isTurnedDown = (error: unknown): boolean =>
  isRefused(error) || error instanceof CallGlareCollisionError;

/** Has the server ring the other person. */
export async function storeCall({ server }: CallEngine, newCall: NewCall): Promise<CallRecord> {
  try {
    return await server.createCall(newCall);
  } catch (error) {
    if (isTurnedDown(error)) throw error;
    // Perhaps only the answer was lost, and the other phone rings.
    const stored = await server.getCall(newCall.callId).catch(() => null);
    if (stored?.calleeOvUserId !== newCall.callee.ovUserId) throw error;
    return stored;
  }
}
