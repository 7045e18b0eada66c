import { sha256Hex } from '@/base/bytes/digest';
import { type notices, noticeText, noticeVersion } from '@/contract/verification/notices';
import type { HumanVerificationConsent } from '@/contract/verification/records';

/** The consent to a notice, with the digest of the words that the person saw. */
export const consentTo = (notice: (typeof notices)[number]): HumanVerificationConsent => ({
  consentType: notice.type,
  noticeVersion,
  noticeHash: sha256Hex(noticeText(notice)),
  locale: 'en',
  clientPlatform: 'android',
});
