/*
 * Keeps the app's phase in a variable that unit tests set. The new phase is stored before the
 * handlers run, so one that asks isInForeground gets the new answer. Setting the same phase twice
 * calls them twice.
 */
import type { AppPhase } from './appState';

let phase: AppPhase = 'active';
const handlers = new Set<(phase: AppPhase) => void>();

export const currentAppPhase = (): AppPhase => phase;
export const isInForeground = (): boolean => phase === 'active';

export function onAppPhaseChange(handler: (phase: AppPhase) => void): () => void {
  handlers.add(handler);
  return () => handlers.delete(handler);
}

export const onReturnToForeground = (handler: () => void): (() => void) =>
  onAppPhaseChange((next) => {
    if (next === 'active') handler();
  });

/** Unit tests move the app to the front and away with this. */
export function setAppPhase(next: AppPhase): void {
  phase = next;
  for (const handler of handlers) handler(next);
}
