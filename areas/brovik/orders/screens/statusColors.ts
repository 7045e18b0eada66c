import type { Colors } from '@/ui/theme';
import { isActiveProductionStage } from '../statuses';

export function colorOfStatus(status: string): keyof Colors {
  if (status === 'ready') return 'ready';
  if (status === 'delivered') return 'done';
  if (status === 'pending') return 'pending';
  return isActiveProductionStage(status) ? 'accent' : 'mutedText';
}
