import { repeatable } from './repeatable';

/** Milliseconds before each further attempt. The last one holds for all that follow. */
const pauses = [1000, 3000, 10_000, 30_000];

/**
 * A `repeatable` task that one lost request doesn't end: after a failure it runs again until it has
 * succeeded. Each failure is logged with the warning.
 */
export function persistent(task: () => Promise<void>, warning: string) {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let failures = 0;
  let isStopped = false;
  const run = repeatable(async () => {
    clearTimeout(timer);
    if (isStopped) return;
    try {
      await task();
      failures = 0;
    } catch (error) {
      if (isStopped) return;
      console.warn(warning, error);
      timer = setTimeout(() => void run(), pauses[failures] ?? pauses.at(-1));
      failures += 1;
    }
  });
  return {
    /** Never rejects. */
    run,
    stop(): void {
      isStopped = true;
      clearTimeout(timer);
    },
  };
}
