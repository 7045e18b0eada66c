interface Job {
  ts: number;
  load: () => Promise<void>;
}

/** On a slow line, more at once would all arrive late. */
const atOnce = 3;

const waiting = new Set<Job>();
let running = 0;

function loadNext(): void {
  while (running < atOnce && waiting.size) {
    const newest = [...waiting].reduce((one, other) => (other.ts > one.ts ? other : one));
    waiting.delete(newest);
    running += 1;
    void newest.load().finally(() => {
      running -= 1;
      loadNext();
    });
  }
}

/**
 * Loads the files of the newest messages first. Returns how to leave out what has not begun. The loading must
 * not reject.
 */
export function loadInTurn(ts: number, load: Job['load']): () => void {
  const job = { ts, load };
  waiting.add(job);
  // The rows of a page ask together, from the first to the last.
  void Promise.resolve().then(loadNext);
  return () => waiting.delete(job);
}
