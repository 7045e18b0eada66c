import { createHash } from 'node:crypto';

import { parseDob } from '../../../contract/verification/dateOfBirth';
import { notices, noticeText, noticeVersion } from '../../../contract/verification/notices';
import {
  type ConsentType,
  claimColumns,
  type HumanVerificationClaims,
  type HumanVerificationConsent,
  type SavedNin,
} from '../../../contract/verification/records';
import { type OpenParts, openParts } from '../../../contract/verification/rules';
import { Refusal } from '../area';
import type { ApiRequest } from '../request';
import { describeNin, isLocked, type PersonalCase, progressOf } from './cases';
import { countryCode, refuse, shortText } from './reading';

const closed = (message: string) => new Refusal(409, 'closed', message);

export function requireOpen(personal: PersonalCase, part?: keyof OpenParts): void {
  if (isLocked(personal)) throw closed('This case is closed to changes.');
  if (part && !openParts(progressOf(personal))[part]) {
    throw closed('This part of the case was not reopened for correction.');
  }
}

export function requireConsent({ evidence }: PersonalCase, type: ConsentType): void {
  if (evidence.consents.some((consent) => consent.type === type)) return;
  throw new Refusal(403, 'no_consent', 'Agree to the notice about this evidence first.');
}

const digestOf = (text: string) => createHash('sha256').update(text).digest('hex');

export function acceptConsent(
  personal: PersonalCase,
  { fields }: ApiRequest<HumanVerificationConsent & { accepted: true }>,
): void {
  requireOpen(personal);
  const notice = notices.find(({ type }) => type === fields.consentType);
  const noticeHash = notice && digestOf(noticeText(notice));
  const isKnown = fields.noticeVersion === noticeVersion && fields.noticeHash === noticeHash;
  if (!noticeHash || !isKnown || fields.accepted !== true) {
    throw refuse('This notice has changed. Update Orvanta and read it again.');
  }
  const { consents } = personal.evidence;
  if (consents.some(({ type }) => type === notice.type)) return;
  const acceptedAt = new Date().toISOString();
  consents.push({ type: notice.type, noticeHash, acceptedAt });
}

const oneDay = 86_400_000;

export function saveClaims(
  personal: PersonalCase,
  request: ApiRequest<HumanVerificationClaims>,
): void {
  requireConsent(personal, 'identity_verification');
  requireOpen(personal, 'claims');
  const claims = {
    [claimColumns.legalGivenNames]: shortText(request, 'legalGivenNames'),
    [claimColumns.legalSurname]: shortText(request, 'legalSurname'),
    [claimColumns.otherNames]: shortText(request, 'otherNames'),
    [claimColumns.dateOfBirth]: shortText(request, 'dateOfBirth'),
    [claimColumns.nationalityCode]: countryCode(request, 'nationalityCode'),
    [claimColumns.countryOfResidenceCode]: countryCode(request, 'countryOfResidenceCode'),
    [claimColumns.sexAsRecordedOnDocument]: shortText(request, 'sexAsRecordedOnDocument'),
  };
  const { other_names, ...required } = claims;
  if (!Object.values(required).every(Boolean)) throw refuse('Answer every question first.');
  // The person's time zone may be a day ahead.
  if (!parseDob(claims.date_of_birth, new Date(Date.now() + oneDay))) {
    throw refuse('Select a valid date of birth, not a future date.');
  }
  personal.evidence.claims = claims;
}

export function saveNin(personal: PersonalCase, request: ApiRequest<{ nin: string }>): SavedNin {
  requireConsent(personal, 'identity_verification');
  requireOpen(personal, 'nin');
  const nin = shortText(request, 'nin');
  if (!/^\d{11}$/.test(nin)) throw refuse('Enter a complete 11-digit NIN.');
  personal.evidence.nin = nin;
  return describeNin(personal, nin);
}
