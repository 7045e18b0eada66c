import { keyedQueue } from './keyedQueue';
import { latestOnly } from './latestOnly';

/** Runs never overlap. All calls during a run lead to a single one after it. */
export function repeatable(task: () => Promise<void>): () => Promise<void> {
  const enqueue = keyedQueue();
  const begin = latestOnly();
  return () => {
    const isLatest = begin();
    return enqueue('', async () => {
      if (isLatest()) await task();
    });
  };
}
