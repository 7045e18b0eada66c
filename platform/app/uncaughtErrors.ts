export type ErrorHandler = (error: unknown, isFatal: boolean) => void;

/** Reports an error that was caught where the app can go on, like those that nobody caught. */
export const reportError = (error: unknown): void => ErrorUtils.getGlobalHandler()(error, false);

/**
 * Hears of each error that nobody caught, before whoever heard of it so far. Returns the function
 * that ends this.
 */
export function onUncaughtError(handler: ErrorHandler): () => void {
  const previous = ErrorUtils.getGlobalHandler();
  const own = (error: unknown, isFatal = false) => {
    try {
      handler(error, isFatal);
    } catch {
      // What it could not make of the error must not hide the error itself.
    }
    previous?.(error, isFatal);
  };
  ErrorUtils.setGlobalHandler(own);
  return () => {
    if (ErrorUtils.getGlobalHandler() === own) ErrorUtils.setGlobalHandler(previous);
  };
}
