import { singleFlight } from '@/base/async';
import { repeatInForeground } from '@/platform/app/repeatInForeground';

/**
 * Runs a job at once and at each return to the app; with an interval also regularly, while the app
 * is in front. One run at a time. A failure is logged, and the next occasion tries again.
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
