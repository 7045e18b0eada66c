import { keyedQueue } from './keyedQueue';

/**
 * Makes a task that may be asked for at any time: runs follow each other, and those asked for
 * during one become a single one after it, which all who have asked wait for.
 */
export function repeatable(task: () => Promise<void>): () => Promise<void> {
  const enqueue = keyedQueue();
  /** Asked for, and not begun yet. */
  let next: Promise<void> | null = null;
  return () => {
    next ??= enqueue('', () => {
      next = null;
      return task();
    });
    return next;
  };
}
