import type { ErrorHandler } from './uncaughtErrors';

export const reportError = (error: unknown): void => window.reportError(error);

/** A page goes on after an error, so none is fatal. */
export function onUncaughtError(handler: ErrorHandler): () => void {
  const report = ({ error, message }: ErrorEvent) => handler(error ?? message, false);
  window.addEventListener('error', report);
  return () => window.removeEventListener('error', report);
}
