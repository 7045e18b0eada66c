import type { Colors } from '@/ui/theme';

const colors: Record<string, keyof Colors> = {
  negotiating: 'negotiating',
  accepted: 'done',
  completed: 'done',
  declined: 'dangerText',
  disputed: 'dangerText',
  cancelled: 'mutedText',
};

/** Of an offer, or of the work that came of it. */
export const colorOfDeal = (status: string): keyof Colors => colors[status] ?? 'accent';
