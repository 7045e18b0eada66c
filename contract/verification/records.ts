import {
  array,
  between,
  boolean,
  constant,
  type Decoder,
  type DecoderType,
  either,
  isoDateString,
  natural,
  nonNegativeNumber,
  nullish,
  object,
  oneOf,
  optional,
  regex,
  string,
} from 'decoders';

import type { ValueOf } from '../api';
import { text } from '../values';

/**
 * The verification of a person's identity. Requests have fields in camelCase, saved records in
 * snake_case.
 */

const caseStatuses = [
  'draft',
  'ready_to_submit',
  'more_information_required',
  'submitted',
  'processing',
  'manual_review',
  'verified_standard',
  'verified_enhanced',
  'rejected',
] as const;

export type CaseStatus = (typeof caseStatuses)[number];

/** The person may change a case with one of these. */
export const openStatuses: readonly CaseStatus[] = [
  'draft',
  'ready_to_submit',
  'more_information_required',
];

/** Access for some days during the review. */
const temporaryAccess = object({
  status: string,
  active: boolean,
  expires_at: string,
  approved_at: string,
});

export const humanVerificationCase = object({
  id: string,
  case_number: string,
  status: oneOf(caseStatuses),
  pop: nullish(temporaryAccess),
});
export type HumanVerificationCase = DecoderType<typeof humanVerificationCase>;

/** The parts of a case that the office can reopen. */
export const caseSections = [
  'personal_information',
  'identity_document',
  'face_capture',
  'residence',
  'workplace',
] as const;

export type CaseSection = (typeof caseSections)[number];

const sections: Decoder<CaseSection[]> = nullish(array(oneOf(caseSections)), []);

/** The office's message to the person. */
const correction = object({
  reason: string,
  sections,
  /** Those of them that the person hasn't saved anew yet. */
  waiting: sections,
});
export type HumanVerificationCorrection = DecoderType<typeof correction>;

/** What people type. */
const short = text.refine((value) => value.length <= 200, 'Must have at most 200 characters');
const country = regex(/^[A-Z]{2}$/, 'Must be a two-letter code');

export const claims = {
  legalGivenNames: short,
  legalSurname: short,
  otherNames: short,
  /** YYYY-MM-DD */
  dateOfBirth: short,
  nationalityCode: country,
  countryOfResidenceCode: country,
  sexAsRecordedOnDocument: short,
};
export type HumanVerificationClaims = ValueOf<typeof claims>;

/** The fields of the saved record. */
export const claimColumns = {
  legalGivenNames: 'legal_given_names',
  legalSurname: 'legal_surname',
  otherNames: 'other_names',
  dateOfBirth: 'date_of_birth',
  nationalityCode: 'nationality_code',
  countryOfResidenceCode: 'country_of_residence_code',
  sexAsRecordedOnDocument: 'sex_as_recorded_on_document',
} as const satisfies Record<keyof HumanVerificationClaims, string>;

export type ClaimField = keyof HumanVerificationClaims;

const savedClaims = object({
  legal_given_names: optional(string),
  legal_surname: optional(string),
  other_names: optional(string),
  date_of_birth: optional(string),
  nationality_code: optional(string),
  country_of_residence_code: optional(string),
  sex_as_recorded_on_document: optional(string),
});
export type SavedClaims = DecoderType<typeof savedClaims>;

export const locationType = oneOf(['residence', 'workplace']);
export type LocationType = DecoderType<typeof locationType>;

const workplaceTypes = [
  'fixed_office',
  'shared_workspace',
  'home_office',
  'mobile_workplace',
  'no_current_office',
  'not_employed',
] as const;

export type WorkplaceType = (typeof workplaceTypes)[number];

export const hasNoWorkplace = (type: string | undefined): boolean =>
  type === 'no_current_office' || type === 'not_employed';

const savedLocation = object({
  location_type: locationType,
  /** The person has proven with GPS that they were there. */
  gps_complete: boolean,
  normalized_city: optional(string),
  normalized_region: optional(string),
  normalized_country_code: optional(string),
  normalized_postal_code: optional(string),
  workplace_type: optional(oneOf(workplaceTypes)),
});
export type SavedLocation = DecoderType<typeof savedLocation>;

export const savedNin = object({ masked: string, status: string });
export type SavedNin = DecoderType<typeof savedNin>;

const consentType = oneOf([
  'privacy_notice',
  'identity_verification',
  'biometric_processing',
  'location_evidence',
]);
export type ConsentType = DecoderType<typeof consentType>;

/** What a person has saved so far, without the street and the full identity number. */
export const humanVerificationProgress = object({
  case: humanVerificationCase,
  /** The case is under review or decided, and can't be changed. */
  locked: boolean,
  correction: nullish(correction),
  claims: nullish(savedClaims),
  acceptedConsents: array(consentType),
  nin: optional(savedNin),
  document: optional(object({ document_type: string, issuing_country_code: string })),
  face: optional(object({ method: string })),
  locations: array(savedLocation),
});
export type HumanVerificationProgress = DecoderType<typeof humanVerificationProgress>;

export const consent = {
  consentType,
  noticeVersion: string,
  /** The SHA-256 hash of `noticeText`. */
  noticeHash: string,
  locale: constant('en'),
  clientPlatform: constant('android'),
};
export type HumanVerificationConsent = ValueOf<typeof consent>;

const evidenceTypes = [
  'government-document-front',
  'government-document-back',
  'face-live',
  'face-fallback',
] as const;

export type EvidenceType = (typeof evidenceTypes)[number];

/** In bytes. Files must be smaller than this. */
export const evidenceLimit = 26_214_400;

export const uploadRequest = {
  evidenceType: oneOf(evidenceTypes),
  mimeType: string,
  sizeBytes: natural,
  sha256: regex(/^[\da-f]{64}$/, 'Must be 64 hexadecimal digits in lower case'),
};
export type HumanVerificationUploadRequest = ValueOf<typeof uploadRequest>;

export const identityDocument = {
  documentType: constant('national_identity_card'),
  issuingCountryCode: constant('NG'),
  frontUploadId: string,
  backUploadId: optional(string),
};
export type HumanVerificationDocument = ValueOf<typeof identityDocument>;

export const faceCheck = {
  /** A photo alone doesn't complete a case. */
  method: oneOf(['guided_live_capture', 'passport_photo_fallback']),
  videoUploadId: optional(string),
  frameUploadId: optional(string),
  /** The photo. */
  uploadId: optional(string),
  guidedVideoUploadId: optional(string),
};
export type FaceCheck = ValueOf<typeof faceCheck>;

export interface HumanVerificationPlace {
  address: string;
  countryCode: string;
  region: string;
  city: string;
  postalCode: string;
}

/** People without a workplace only send its type. */
export const locationClaim = {
  countryCode: either(country, constant('')),
  region: short,
  city: short,
  address: optional(short),
  postalCode: optional(short),
  workplaceType: optional(oneOf(workplaceTypes)),
};
export type HumanVerificationLocationClaim = ValueOf<typeof locationClaim>;

export const locationChallenge = object({ id: string, nonce: string });
export type LocationChallenge = DecoderType<typeof locationChallenge>;

/** One position reading. */
const locationSample = object({
  latitude: between(-90, 90),
  longitude: between(-180, 180),
  /** In metres. */
  accuracy: nonNegativeNumber,
  /** The time of the reading, in ISO 8601. */
  capturedAt: isoDateString,
  mocked: boolean,
});
export type LocationSample = DecoderType<typeof locationSample>;

export const samplesNeeded = 3;

export const locationEvidence = {
  challengeId: string,
  nonce: string,
  deviceIntegrityStatus: constant('unknown'),
  samples: array(locationSample, { size: samplesNeeded }),
};
export type HumanVerificationLocationEvidence = ValueOf<typeof locationEvidence>;
