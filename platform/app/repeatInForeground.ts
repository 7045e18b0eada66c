import { isInForeground, onReturnToForeground } from '@/platform/app/appState';

/**
 * Runs the task at each return to the app; with an interval in ms also again and again, while the
 * app is in front. Returns the function that ends this.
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
