/*
 * Turns an order's status into a theme color by way of its bucket; a status without one gets
 * 'mutedText'.
 */
import type { Colors } from '@/ui/theme';
import { bucketOf, type OrderBucket } from '../orderFacts';

const colors: Readonly<Record<OrderBucket, keyof Colors>> = {
  pending: 'pending',
  in_progress: 'accent',
  ready: 'ready',
  delivered: 'done',
};

export function colorOfStatus(status: string): keyof Colors {
  const bucket = bucketOf(status);
  return bucket ? colors[bucket] : 'mutedText';
}
