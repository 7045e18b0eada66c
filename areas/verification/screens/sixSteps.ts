import type { IconName } from '@/ui/Icon';

/** The steps of the verification. */
export const sixSteps: readonly { icon: IconName; title: string; subtitle: string }[] = [
  {
    icon: 'person-outline',
    title: 'Your Identity',
    subtitle: 'Legal information and nationality',
  },
  {
    icon: 'finger-print',
    title: 'Identity Verification',
    subtitle: 'Verify with government records',
  },
  {
    icon: 'document-text-outline',
    title: 'Government Evidence',
    subtitle: 'Official identity document(s)',
  },
  { icon: 'scan-outline', title: 'Your Presence', subtitle: 'Face capture and liveness' },
  { icon: 'location-outline', title: 'Your Locations', subtitle: 'Residence and workplace' },
  {
    icon: 'checkmark-done',
    title: 'Review & Submit',
    subtitle: 'Check and send for verification',
  },
];
