/*
 * Gives each review state the words, icon and colour its owner sees. The record is typed by
 * KelboReviewState, so a state added there doesn't compile until it has a look here.
 */
import type { IconName } from '@/ui/Icon';
import type { Colors } from '@/ui/theme';
import type { KelboReviewState } from '../../workspace/reviewState';

interface ReviewLook {
  /** In the list, and on the business's own page. */
  label: string;
  /**
   * Differs from the label only for a pending business.
   */
  badge: string;
  icon: IconName;
  /**
   * The name of a theme colour and not its value, so the look itself doesn't depend on the theme
   * in use.
   */
  color: keyof Colors;
}

/**
 * Also the base of the unknown state, which spreads it first and then sets its own colour; the
 * other way round it would stay dangerText.
 */
const refused = (label: string): ReviewLook => ({
  label,
  badge: label,
  icon: 'information-circle',
  color: 'dangerText',
});

/** How the state of a business looks to its owner. */
export const reviewLooks: Record<KelboReviewState, ReviewLook> = {
  approved: { label: 'Approved', badge: 'Approved', icon: 'checkmark-circle', color: 'accent' },
  pending: {
    label: 'Awaiting CC review',
    badge: 'Pending review',
    icon: 'time-outline',
    color: 'pending',
  },
  appeal: {
    label: 'Appeal under review',
    badge: 'Appeal under review',
    icon: 'time-outline',
    color: 'pending',
  },
  'corrections requested': {
    label: 'Corrections requested',
    badge: 'Corrections requested',
    icon: 'alert-circle',
    color: 'pending',
  },
  rejected: refused('Rejected'),
  suspended: refused('Suspended'),
  revoked: refused('Revoked'),
  unknown: { ...refused('Status unavailable'), color: 'mutedText' },
};
