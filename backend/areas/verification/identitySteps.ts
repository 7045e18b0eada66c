/*
 * Handles the steps in which a person agrees to notices, enters personal details and gives their
 * NIN. Each function checks the case, then edits it in memory and saves nothing itself, which
 * suits it to run as a step of changeCase. Agreement to the identity notice has to come before
 * details or NIN. Saving either also strikes its section off the list awaiting correction.
 */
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
import { describeNin, isLocked, noteCorrected, type PersonalCase, progressOf } from './cases';
import { refuse } from './refuse';

const closed = (message: string) => new Refusal(409, 'closed', message);

/**
 * Without a part, an unlocked case is enough. With one, the contract's rules must also hold that
 * part open, which matters when only some sections were reopened.
 */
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

export function acceptConsent(personal: PersonalCase, consent: HumanVerificationConsent): void {
  requireOpen(personal);
  // The hash is computed from the notice's current text, so agreement counts only if the person
  // was shown the same wording. An unknown type leaves the hash undefined and is refused as well.
  const notice = notices.find(({ type }) => type === consent.consentType);
  const noticeHash = notice && digestOf(noticeText(notice));
  const isKnown = consent.noticeVersion === noticeVersion && consent.noticeHash === noticeHash;
  if (!noticeHash || !isKnown) {
    throw refuse('This notice has changed. Update Orvanta and read it again.');
  }
  const { consents } = personal.evidence;
  // Agreeing again keeps the first entry and its time.
  if (consents.some(({ type }) => type === notice.type)) return;
  const acceptedAt = new Date().toISOString();
  consents.push({ type: notice.type, noticeHash, acceptedAt });
}

/**
 * Added to the server's clock for the date check: at 23:00 UTC on 4 May it is already 5 May in
 * Lagos.
 */
const oneDay = 86_400_000;

export function saveClaims(personal: PersonalCase, given: HumanVerificationClaims): void {
  requireConsent(personal, 'identity_verification');
  requireOpen(personal, 'claims');
  const claims = {
    [claimColumns.legalGivenNames]: given.legalGivenNames,
    [claimColumns.legalSurname]: given.legalSurname,
    [claimColumns.otherNames]: given.otherNames,
    [claimColumns.dateOfBirth]: given.dateOfBirth,
    [claimColumns.nationalityCode]: given.nationalityCode,
    [claimColumns.countryOfResidenceCode]: given.countryOfResidenceCode,
    [claimColumns.sexAsRecordedOnDocument]: given.sexAsRecordedOnDocument,
  };
  // Other names are the one answer that may stay empty; an empty string elsewhere is refused.
  const { other_names, ...required } = claims;
  if (!Object.values(required).every(Boolean)) throw refuse('Answer every question first.');
  // The person's time zone may be a day ahead.
  if (!parseDob(claims.date_of_birth, new Date(Date.now() + oneDay))) {
    throw refuse('Select a valid date of birth, not a future date.');
  }
  // Replaces earlier claims as a whole, and only after every check has passed.
  personal.evidence.claims = claims;
  noteCorrected(personal, 'personal_information');
}

export function saveNin(personal: PersonalCase, { nin }: { nin: string }): SavedNin {
  requireConsent(personal, 'identity_verification');
  requireOpen(personal, 'nin');
  // The full number goes into the evidence, while the caller gets back only the masked form.
  personal.evidence.nin = nin;
  noteCorrected(personal, 'identity_document');
  return describeNin(personal, nin);
}
