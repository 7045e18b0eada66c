export type ErrorHandler = (error: unknown, isFatal: boolean) => void;

/**
 * Calls back for each uncaught error, before earlier handlers. Returns the function that ends it.
 */
export function onUncaughtError(handler: ErrorHandler): () => void {
  const previous = ErrorUtils.getGlobalHandler();
  const own = (error: unknown, isFatal = false) => {
    try {
      handler(error, isFatal);
    } catch {
      // A failing handler must not hide the original error.
    }
    previous?.(error, isFatal);
  };
  ErrorUtils.setGlobalHandler(own);
  return () => {
    if (ErrorUtils.getGlobalHandler() === own) ErrorUtils.setGlobalHandler(previous);
  };
}
