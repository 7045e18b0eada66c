import type { CallRecord } from '@/contract/calls';
import { isRefused } from '@/server/requestErrors';
import type { NewCall } from '../records/callRecord';
import { CallGlareCollisionError, cancelledCall } from '../records/callsRepository';
import { settle } from './callEnds';
import type { Call, CallServer } from './callEngine.types';
import { holdNextCall } from './closeCall';

/** The server has a reason why this call may not be, at least now. */
export const isTurnedDown = (error: unknown): boolean =>
  isRefused(error) || error instanceof CallGlareCollisionError;

/**
 * Has the server ring the other person. Takes that back if this call is over by then, or if nobody can say
 * whether they ring.
 */
export function storeCall(call: Call, newCall: NewCall): Promise<CallRecord> {
  const { engine } = call;
  const { callId } = newCall;
  const takeBack = () =>
    settle(engine, callId, [{ ...cancelledCall, callId, endedAt: engine.clock.now() }]);
  const storing = create(engine.server, newCall).then(
    async (stored) => {
      if (call.isOver) await takeBack();
      return stored;
    },
    (error) => {
      if (!isTurnedDown(error)) void takeBack();
      throw error;
    },
  );
  holdNextCall(engine, storing);
  return storing;
}

async function create(server: CallServer, newCall: NewCall): Promise<CallRecord> {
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
