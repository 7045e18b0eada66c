import { withDeadline } from './withDeadline';

/** Like `withDeadline`, with a signal that cancels the task's requests when the time is over. */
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
