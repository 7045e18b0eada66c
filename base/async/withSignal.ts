import { withDeadline } from './withDeadline';

/**
 * A deadline for a task that sends requests. It gets a signal for them, which is raised when the
 * time is over: no request outlives the task.
 */
export async function withSignal<Value>(
  task: (signal: AbortSignal) => Promise<Value>,
  milliseconds: number,
  message: string,
): Promise<Value> {
  const cancel = new AbortController();
  try {
    return await withDeadline(task(cancel.signal), milliseconds, message);
  } finally {
    cancel.abort();
  }
}
