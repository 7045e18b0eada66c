import { createStore } from 'zustand/vanilla';

import { currentCall, idleState } from './call';
import { endOf } from './callEnds';
import type { CallEngine, CallEngineState, CallSurroundings } from './callEngine.types';
import { closeCall } from './closeCall';

/**
 * Runs one call at a time. The operations are functions in the files beside this one: `startCall`,
 * `answerIncomingCall`, `endCall`, and those in `controls.ts`.
 */
export const createCallEngine = (surroundings: CallSurroundings): CallEngine => ({
  ...surroundings,
  store: createStore<CallEngineState>(() => ({ ...idleState, switchingIncomingCall: false })),
  call: null,
  cleared: Promise.resolve(),
});

/** For signing out: leaves the room, and turns off the microphone and camera. */
export function closeCallEngine(engine: CallEngine): void {
  const call = currentCall(engine);
  if (call) void closeCall(call, { end: endOf(call) });
}
