/**
 * The verification of a person's identity. Requests have fields in camelCase, saved records in
 * snake_case.
 */

export const caseStatuses = [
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
export interface TemporaryAccess {
  status: string;
  active: boolean;
  expires_at: string;
  approved_at: string;
}

export interface HumanVerificationCase {
  id: string;
  case_number: string;
  status: CaseStatus;
  pop?: TemporaryAccess | null;
}

/** The parts of a case that the office can reopen. */
export const caseSections = [
  'personal_information',
  'identity_document',
  'face_capture',
  'residence',
  'workplace',
] as const;

export type CaseSection = (typeof caseSections)[number];

export interface HumanVerificationCorrection {
  /** The office's message to the person. */
  reason: string;
  sections: CaseSection[];
}

export interface HumanVerificationClaims {
  legalGivenNames: string;
  legalSurname: string;
  otherNames: string;
  /** YYYY-MM-DD */
  dateOfBirth: string;
  nationalityCode: string;
  countryOfResidenceCode: string;
  sexAsRecordedOnDocument: string;
}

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
export type SavedClaims = Partial<Record<(typeof claimColumns)[ClaimField], string>>;

export type LocationType = 'residence' | 'workplace';

export const workplaceTypes = [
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

export interface SavedLocation {
  location_type: LocationType;
  /** The person has proven with GPS that they were there. */
  gps_complete: boolean;
  normalized_city?: string;
  normalized_region?: string;
  normalized_country_code?: string;
  normalized_postal_code?: string;
  workplace_type?: WorkplaceType;
}

/** What a person has saved so far, without the street and the full identity number. */
export interface HumanVerificationProgress {
  case: HumanVerificationCase;
  /** The case is under review or decided, and can't be changed. */
  locked: boolean;
  correction?: HumanVerificationCorrection | null;
  claims?: SavedClaims | null;
  acceptedConsents: ConsentType[];
  nin?: SavedNin;
  document?: { document_type: string; issuing_country_code: string };
  face?: { method: string };
  locations: SavedLocation[];
}

export interface SavedNin {
  masked: string;
  status: string;
}

export type ConsentType =
  'privacy_notice' | 'identity_verification' | 'biometric_processing' | 'location_evidence';

export interface HumanVerificationConsent {
  consentType: ConsentType;
  noticeVersion: string;
  /** The SHA-256 hash of `noticeText`. */
  noticeHash: string;
  locale: 'en';
  clientPlatform: 'android';
}

export const evidenceTypes = [
  'government-document-front',
  'government-document-back',
  'face-live',
  'face-fallback',
] as const;

export type EvidenceType = (typeof evidenceTypes)[number];

/** In bytes. Files must be smaller than this. */
export const evidenceLimit = 26_214_400;

export interface HumanVerificationUploadRequest {
  evidenceType: EvidenceType;
  mimeType: string;
  sizeBytes: number;
  /** 64 hexadecimal digits in lower case. */
  sha256: string;
}

export interface HumanVerificationDocument {
  documentType: 'national_identity_card';
  issuingCountryCode: 'NG';
  frontUploadId: string;
  backUploadId?: string;
}

export interface FaceCheck {
  /** A photo alone doesn't complete a case. */
  method: 'guided_live_capture' | 'passport_photo_fallback';
  videoUploadId?: string;
  frameUploadId?: string;
  /** The photo. */
  uploadId?: string;
  guidedVideoUploadId?: string;
}

export interface HumanVerificationPlace {
  address: string;
  countryCode: string;
  region: string;
  city: string;
  postalCode: string;
}

/** People without a workplace only send its type and their region. */
export type HumanVerificationLocationClaim = Omit<
  HumanVerificationPlace,
  'address' | 'postalCode'
> &
  Partial<HumanVerificationPlace> & { workplaceType?: WorkplaceType };

export interface LocationChallenge {
  id: string;
  nonce: string;
}

/** One position reading. */
export interface LocationSample {
  latitude: number;
  longitude: number;
  /** In metres. */
  accuracy: number;
  /** The time of the reading, in ISO 8601. */
  capturedAt: string;
  mocked: boolean;
}

export interface HumanVerificationLocationEvidence {
  challengeId: string;
  nonce: string;
  deviceIntegrityStatus: 'unknown';
  samples: LocationSample[];
}

export const samplesNeeded = 3;
