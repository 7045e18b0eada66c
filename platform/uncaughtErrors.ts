export type ErrorHandler = (error: unknown, isFatal: boolean) => void;

/**
 * Hears of each error that nobody caught, before whoever heard of it so far. Returns the function
 * that ends this.
 */
export function onUncaughtError(handler: ErrorHandler): () => void {
  const previous = ErrorUtils.getGlobalHandler();
  const own = (error: unknown, isFatal = false) => {
    handler(error, isFatal);
    previous?.(error, isFatal);
  };
  ErrorUtils.setGlobalHandler(own);
  return () => {
    if (ErrorUtils.getGlobalHandler() === own) ErrorUtils.setGlobalHandler(previous);
  };
}
