import { singleFlight } from '@/base/async';
import { repeatInForeground } from '@/platform/app/repeatInForeground';

/**
 * Runs a job now, whenever the app comes to the front, and at the interval while it is there. Runs
 * never overlap. Failures are logged and retried the next time.
 */
export function repeat(
  job: () => Promise<unknown>,
  warning: string,
  interval?: number,
): () => void {
  const run = singleFlight(async () => {
    await job().catch((error) => console.warn(warning, error));
  });
  void run();
  return repeatInForeground(() => void run(), interval);
}
