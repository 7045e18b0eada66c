import { uncheckedPath } from '../api';
import type {
  FaceCheck,
  HumanVerificationCase,
  HumanVerificationClaims,
  HumanVerificationConsent,
  HumanVerificationDocument,
  HumanVerificationLocationClaim,
  HumanVerificationLocationEvidence,
  HumanVerificationProgress,
  HumanVerificationUploadRequest,
  LocationChallenge,
  LocationType,
  SavedNin,
} from './records';

interface OfCase {
  id: string;
}

interface OfLocation extends OfCase {
  type: LocationType;
}

// Paths of the edge function "ov-hv", below /functions/v1. People only reach their own case.

export const openCase = uncheckedPath<object, { case: HumanVerificationCase; locked: boolean }>(
  'POST',
  '/ov-hv/cases',
);

export const readCurrentCase = uncheckedPath<object, { case?: HumanVerificationCase | null }>(
  'GET',
  '/ov-hv/cases/current',
);

export const readProgress = uncheckedPath<OfCase, { progress: HumanVerificationProgress }>(
  'GET',
  '/ov-hv/cases/:id/progress',
);

export const acceptConsent = uncheckedPath<OfCase & HumanVerificationConsent & { accepted: true }>(
  'POST',
  '/ov-hv/cases/:id/consents',
);

export const saveClaims = uncheckedPath<OfCase & HumanVerificationClaims>(
  'PUT',
  '/ov-hv/cases/:id/claims',
);

export const saveNin = uncheckedPath<OfCase & { nin: string }, { nin: SavedNin }>(
  'PUT',
  '/ov-hv/cases/:id/nin',
);

export const authorizeUpload = uncheckedPath<
  OfCase & HumanVerificationUploadRequest,
  { upload: { id: string } }
>('POST', '/ov-hv/cases/:id/uploads');

/** The body is the file's content. */
export const storeUpload = uncheckedPath<{ id: string }>('PUT', '/ov-hv/uploads/:id/content');

export const registerDocument = uncheckedPath<OfCase & HumanVerificationDocument>(
  'POST',
  '/ov-hv/cases/:id/documents',
);

export const registerFace = uncheckedPath<OfCase & FaceCheck, { liveCaptureLinked: boolean }>(
  'POST',
  '/ov-hv/cases/:id/face-checks',
);

export const saveLocation = uncheckedPath<OfLocation & HumanVerificationLocationClaim>(
  'PUT',
  '/ov-hv/cases/:id/locations/:type',
);

export const createChallenge = uncheckedPath<OfLocation, { challenge: LocationChallenge }>(
  'POST',
  '/ov-hv/cases/:id/locations/:type/challenges',
);

export const saveLocationEvidence = uncheckedPath<OfCase & HumanVerificationLocationEvidence>(
  'POST',
  '/ov-hv/cases/:id/location-evidence',
);

/** An error reply also has a list `missing`. */
export const submitCase = uncheckedPath<OfCase>('POST', '/ov-hv/cases/:id/submit');
