import type { ErrorHandler } from './uncaughtErrors';

const handlers = new Set<ErrorHandler>();

export function onUncaughtError(handler: ErrorHandler): () => void {
  handlers.add(handler);
  return () => handlers.delete(handler);
}

/** Lets a unit test's phone meet an error that nobody caught. */
export const failUncaught = (error: unknown, isFatal: boolean): void =>
  handlers.forEach((handler) => handler(error, isFatal));

/** What no test has expected fails it. */
export function reportError(error: unknown): void {
  if (!handlers.size) throw error;
  failUncaught(error, false);
}
