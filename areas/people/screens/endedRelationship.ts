/*
 * Gives the theme colour for each way a relationship can end, and joins a state's texts with a
 * space, skipping empty ones.
 */
import type { Colors } from '@/ui/theme';
import type { EndedState, LocalRelationshipState } from '../storedKeys';

export const endedColors: Record<EndedState, keyof Colors> = {
  terminated: 'danger',
  disconnected: 'warning',
  counterpart_deleted: 'mutedText',
};

export const endedText = ({ indicator, message }: LocalRelationshipState): string =>
  [indicator, message].filter(Boolean).join(' ');
