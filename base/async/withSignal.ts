/**
 * A deadline for a task that sends requests. It gets a signal for them, which is raised when the time
 * is over or the caller cancels: no request outlives the task. A task that makes progress may begin the
 * time anew.
 */
export async function withSignal<Value>(
  task: (signal: AbortSignal, beginAnew: () => void) => Promise<Value>,
  milliseconds: number,
  message: string,
  caller?: AbortSignal,
): Promise<Value> {
  // Whoever listens to a signal only from now on would never hear of it.
  if (caller?.aborted) throw new Error('Cancelled');
  const cancel = new AbortController();
  const stop = () => cancel.abort();
  caller?.addEventListener('abort', stop);
  let timer: ReturnType<typeof setTimeout> | undefined;
  let beginAnew = () => {};
  const late = new Promise<never>((_, reject) => {
    beginAnew = () => {
      clearTimeout(timer);
      timer = setTimeout(() => reject(new Error(message)), milliseconds);
    };
  });
  beginAnew();
  try {
    return await Promise.race([task(cancel.signal, beginAnew), late]);
  } finally {
    clearTimeout(timer);
    caller?.removeEventListener('abort', stop);
    stop();
  }
}
