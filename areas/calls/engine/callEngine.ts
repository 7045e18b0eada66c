import { createStore } from 'zustand/vanilla';

import { currentCall, idleState } from './call';
import type { CallEngine, CallEngineState, CallSurroundings } from './callEngine.types';
import { closeCall } from './closeCall';

/**
 * Has at most one call at a time. What can be done with it lies in the files beside this one:
 * `startCall`, `answerIncomingCall`, `endCall` and what the buttons of a call do.
 */
export const createCallEngine = (surroundings: CallSurroundings): CallEngine => ({
  ...surroundings,
  store: createStore<CallEngineState>(() => ({ ...idleState, switchingIncomingCall: false })),
  call: null,
  cleared: Promise.resolve(),
});

/** When the person has signed out or the app goes: nothing of a call stays open on this phone. */
export function closeCallEngine(engine: CallEngine): void {
  const call = currentCall(engine);
  if (call) closeCall(call);
}
