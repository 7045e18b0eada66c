/**
 * A person's verification, as the app and the server speak of it. The server answers
 * below `/functions/v1/ov-hv`. Fields of saved records are in snake_case, as stored.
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

/** While a case has one of these, the person may go on with it. */
export const openStatuses: readonly CaseStatus[] = [
  'draft',
  'ready_to_submit',
  'more_information_required',
];

/** Access for some days, until the review has ended. */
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

/** What the office may send back, each on its own. */
export const caseSections = [
  'personal_information',
  'identity_document',
  'face_capture',
  'residence',
  'workplace',
] as const;

export type CaseSection = (typeof caseSections)[number];

export interface HumanVerificationCorrection {
  /** What the office asks for, in its own words. */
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

/** The names of the claims in a saved record. */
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

/** Who says so claims no place, and has none to prove. */
export const hasNoWorkplace = (type: string | undefined): boolean =>
  type === 'no_current_office' || type === 'not_employed';

export interface SavedLocation {
  location_type: LocationType;
  /** The person has shown that the phone was there. */
  gps_complete: boolean;
  normalized_city?: string;
  normalized_region?: string;
  normalized_country_code?: string;
  normalized_postal_code?: string;
  workplace_type?: WorkplaceType;
}

/** What the server holds of a case. The street and the identity number never come back in clear. */
export interface HumanVerificationProgress {
  case: HumanVerificationCase;
  /** Closed to changes: under review, or decided. */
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
  /** SHA-256 of the notice that the person saw; see `noticeText`. */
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

/** In bytes; an evidence file is smaller. */
export const evidenceLimit = 26_214_400;

export interface HumanVerificationUploadRequest {
  evidenceType: EvidenceType;
  mimeType: string;
  sizeBytes: number;
  /** 64 small hexadecimal digits. */
  sha256: string;
}

export interface HumanVerificationDocument {
  documentType: 'national_identity_card';
  issuingCountryCode: 'NG';
  frontUploadId: string;
  backUploadId?: string;
}

export interface FaceCheck {
  /** A photograph is for those who can't be filmed. It doesn't make a case complete. */
  method: 'guided_live_capture' | 'passport_photo_fallback';
  videoUploadId?: string;
  frameUploadId?: string;
  /** Of the photograph. */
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

/** Whoever has no workplace claims no street, and has nothing to prove. */
export type HumanVerificationLocationClaim = Omit<
  HumanVerificationPlace,
  'address' | 'postalCode'
> &
  Partial<HumanVerificationPlace> & { workplaceType?: WorkplaceType };

export interface LocationChallenge {
  id: string;
  nonce: string;
}

/** One reading of where the phone is. */
export interface LocationSample {
  latitude: number;
  longitude: number;
  /** In metres. */
  accuracy: number;
  /** When the phone was there, in ISO 8601. */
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
