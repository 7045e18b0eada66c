import { repeatable } from './repeatable';

/** Milliseconds before each further attempt. The last one holds for all that follow. */
const pauses = [1000, 3000, 10_000, 30_000];

/**
 * A `repeatable` task that one lost request doesn't end: after a failure it runs again until it has
 * succeeded. Each failure is logged with the warning.
 */
export function persistent(task: () => Promise<void>, warning: string) {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let retries = 0;
  let isStopped = false;
  const attempt = repeatable(async () => {
    clearTimeout(timer);
    if (isStopped) return;
    try {
      await task();
    } catch (error) {
      if (isStopped) return;
      console.warn(warning, error);
      timer = setTimeout(retry, pauses[retries] ?? pauses.at(-1));
    }
  });
  function retry(): void {
    retries += 1;
    void attempt();
  }
  return {
    /** Never rejects. The pauses start over, as whoever calls may know of a new connection. */
    run(): Promise<void> {
      retries = 0;
      return attempt();
    },
    stop(): void {
      isStopped = true;
      clearTimeout(timer);
    },
  };
}
