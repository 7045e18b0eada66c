interface Job {
  ts: number;
  load: () => Promise<void>;
}

/** On a slow line, more at once would all arrive late. */
const atOnce = 3;

const waiting = new Set<Job>();
const running = new Set<Job>();

function loadNext(): void {
  while (running.size < atOnce && waiting.size) {
    const newest = [...waiting].reduce((one, other) => (other.ts > one.ts ? other : one));
    waiting.delete(newest);
    running.add(newest);
    void newest.load().finally(() => {
      running.delete(newest);
      loadNext();
    });
  }
}

/**
 * Loads the files of the newest messages first. Returns how to leave: what has begun goes on, but keeps nobody
 * waiting, as its connection may carry nothing. The loading must not reject.
 */
export function loadInTurn(ts: number, load: Job['load']): () => void {
  const job = { ts, load };
  waiting.add(job);
  // The rows of a page ask together, from the first to the last.
  void Promise.resolve().then(loadNext);
  return () => {
    waiting.delete(job);
    if (running.delete(job)) loadNext();
  };
}
