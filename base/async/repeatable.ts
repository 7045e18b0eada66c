import { keyedQueue } from './keyedQueue';
import { latestOnly } from './latestOnly';

/**
 * Makes a task that may be asked for at any time: runs follow each other, and those asked for
 * during one become a single one after it.
 */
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
