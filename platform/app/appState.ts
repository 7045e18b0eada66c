import { AppState, type AppStateStatus } from 'react-native';

export type AppPhase = AppStateStatus;

export const currentAppPhase = (): AppPhase => AppState.currentState;

export const isInForeground = (): boolean => AppState.currentState === 'active';

/** Returns the function that ends the subscription. */
export function onAppPhaseChange(handler: (phase: AppPhase) => void): () => void {
  const subscription = AppState.addEventListener('change', handler);
  return () => subscription.remove();
}

/** Calls back whenever the app comes to the front. Returns the function that ends it. */
export function onReturnToForeground(handler: () => void): () => void {
  return onAppPhaseChange((phase) => {
    if (phase === 'active') handler();
  });
}
