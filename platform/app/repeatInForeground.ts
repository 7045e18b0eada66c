import { isInForeground, onReturnToForeground } from './appState';

/**
 * Runs the task whenever the app comes to the front, and at the interval (ms) while it is there.
 * Returns the function that ends it.
 */
export function repeatInForeground(task: () => void, interval?: number): () => void {
  const stopListening = onReturnToForeground(task);
  const runInForeground = () => {
    if (isInForeground()) task();
  };
  const timer = interval ? setInterval(runInForeground, interval) : undefined;
  return () => {
    clearInterval(timer);
    stopListening();
  };
}
