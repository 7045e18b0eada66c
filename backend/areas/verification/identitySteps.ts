import { createHash } from 'node:crypto';

import { parseDob } from '../../../contract/dateOfBirth';
import { type ConsentType, claimColumns, type SavedNin } from '../../../contract/verification';
import { notices, noticeText, noticeVersion } from '../../../contract/verificationNotices';
import { type OpenParts, openParts } from '../../../contract/verificationRules';
import { Refusal } from '../area';
import type { Fields } from '../fields';
import { isLocked, type PersonalCase, progressOf } from './cases';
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

export function acceptConsent(personal: PersonalCase, body: Fields): void {
  requireOpen(personal);
  const notice = notices.find(({ type }) => type === body.consentType);
  const isKnown = notice && body.noticeVersion === noticeVersion;
  if (!isKnown || body.noticeHash !== digestOf(noticeText(notice)) || body.accepted !== true) {
    throw refuse('This notice has changed. Update Orvanta and read it again.');
  }
  const { consents } = personal.evidence;
  if (consents.some(({ type }) => type === notice.type)) return;
  const acceptedAt = new Date().toISOString();
  consents.push({ type: notice.type, noticeHash: body.noticeHash, acceptedAt });
}

const oneDay = 86_400_000;

export function saveClaims(personal: PersonalCase, body: Fields): void {
  requireConsent(personal, 'identity_verification');
  requireOpen(personal, 'claims');
  const claims = {
    [claimColumns.legalGivenNames]: shortText(body, 'legalGivenNames'),
    [claimColumns.legalSurname]: shortText(body, 'legalSurname'),
    [claimColumns.otherNames]: shortText(body, 'otherNames'),
    [claimColumns.dateOfBirth]: shortText(body, 'dateOfBirth'),
    [claimColumns.nationalityCode]: countryCode(body, 'nationalityCode'),
    [claimColumns.countryOfResidenceCode]: countryCode(body, 'countryOfResidenceCode'),
    [claimColumns.sexAsRecordedOnDocument]: shortText(body, 'sexAsRecordedOnDocument'),
  };
  const { other_names, ...required } = claims;
  if (!Object.values(required).every(Boolean)) throw refuse('Answer every question first.');
  // It may be tomorrow already where the person is.
  if (!parseDob(claims.date_of_birth, new Date(Date.now() + oneDay))) {
    throw refuse('Select a valid date of birth, not a future date.');
  }
  personal.evidence.claims = claims;
}

export function saveNin(personal: PersonalCase, body: Fields): SavedNin | undefined {
  requireConsent(personal, 'identity_verification');
  requireOpen(personal, 'nin');
  const nin = shortText(body, 'nin');
  if (!/^\d{11}$/.test(nin)) throw refuse('Enter a complete 11-digit NIN.');
  personal.evidence.nin = nin;
  return progressOf(personal).nin;
}
