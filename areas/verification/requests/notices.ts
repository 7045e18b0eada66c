import { sha256Hex } from '@/base/bytes/digest';
import { type notices, noticeText, noticeVersion } from '@/contract/verification/notices';
import type { HumanVerificationConsent } from '@/contract/verification/records';

/** The hash is computed from the text that the person saw. */
export const consentTo = (notice: (typeof notices)[number]): HumanVerificationConsent => ({
  consentType: notice.type,
  noticeVersion,
  noticeHash: sha256Hex(noticeText(notice)),
  locale: 'en',
  clientPlatform: 'android',
});
