import { fieldsOf } from '@/base/fields';

const networkErrorPattern =
  /network|fetch|timeout|timed out|offline|socket|connection|connect|unreachable|abort/i;

/** Whether a retry may help. */
export function isTransientNetworkError(error: unknown): boolean {
  const { message } = fieldsOf(error);
  return networkErrorPattern.test(String(message || error));
}

/** The server has understood the request and refused it. */
export const isRefused = (error: unknown): boolean => fieldsOf(error).code === '42501';

/** The message of anything that was thrown. */
export const reasonOf = (error: unknown): string => String(fieldsOf(error).message || error || '');
