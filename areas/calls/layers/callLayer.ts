import { createStore } from 'zustand/vanilla';

import type { CallEngineState } from '../engine/callEngine.types';

/** What the phone says about the place where a call shows. */
export interface CallPlace {
  /** "unknown" until the phone has answered. Each layer decides what that means for it. */
  lock: 'unknown' | 'locked' | 'unlocked';
  /** The whole app is in the system's small window. */
  isInWindow: boolean;
}

export const callPlace = createStore<CallPlace>(() => ({ lock: 'unknown', isInWindow: false }));

export type CallLayer = 'lockScreen' | 'window' | 'screen' | 'bubble';

/** Chooses the layer that shows the call. The first rule that applies wins. */
export function callLayer(
  { callState, isMinimised }: Pick<CallEngineState, 'callState' | 'isMinimised'>,
  { lock, isInWindow }: CallPlace,
): CallLayer | null {
  const isGoingOn = callState !== 'idle';
  // People also answer on the lock screen, and must not see the app until the phone says that they
  // may.
  const mayBeLocked = lock === 'unknown' && ['connecting', 'connected'].includes(callState);
  const rules: [CallLayer, boolean][] = [
    ['lockScreen', isGoingOn && (lock === 'locked' || mayBeLocked)],
    ['window', isInWindow && lock !== 'locked'],
    ['screen', isGoingOn && !isMinimised],
    ['bubble', isGoingOn],
  ];
  return rules.find(([, applies]) => applies)?.[0] ?? null;
}
