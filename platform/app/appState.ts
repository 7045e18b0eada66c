import { AppState, type AppStateStatus } from 'react-native';

export type AppPhase = AppStateStatus;

export const currentAppPhase = (): AppPhase => AppState.currentState;

export const isInForeground = (): boolean => AppState.currentState === 'active';

/** Returns the function that ends the subscription. */
export function onAppPhaseChange(handler: (phase: AppPhase) => void): () => void {
  const subscription = AppState.addEventListener('change', handler);
  return () => subscription.remove();
}

/** Runs the handler at each return to the front. Returns the function that ends this. */
export function onReturnToForeground(handler: () => void): () => void {
  return onAppPhaseChange((phase) => {
    if (phase === 'active') handler();
  });
}
