import { formatCount } from '@/base/money';

/** Of a counter: a dash stands for what isn't known, which isn't the same as none. */
export const metricValue = (
  value: number,
  isLoading: boolean,
  hasFailed: boolean,
  isSignedIn: boolean,
): string => (!isSignedIn || isLoading || hasFailed ? '—' : formatCount(value));
