import { apiPath } from '../api';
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

export const openCase = apiPath<object, { case: HumanVerificationCase; locked: boolean }>(
  'POST',
  '/ov-hv/cases',
);

export const readCurrentCase = apiPath<object, { case?: HumanVerificationCase | null }>(
  'GET',
  '/ov-hv/cases/current',
);

export const readProgress = apiPath<OfCase, { progress: HumanVerificationProgress }>(
  'GET',
  '/ov-hv/cases/:id/progress',
);

export const acceptConsent = apiPath<OfCase & HumanVerificationConsent & { accepted: true }>(
  'POST',
  '/ov-hv/cases/:id/consents',
);

export const saveClaims = apiPath<OfCase & HumanVerificationClaims>(
  'PUT',
  '/ov-hv/cases/:id/claims',
);

export const saveNin = apiPath<OfCase & { nin: string }, { nin: SavedNin }>(
  'PUT',
  '/ov-hv/cases/:id/nin',
);

export const authorizeUpload = apiPath<
  OfCase & HumanVerificationUploadRequest,
  { upload: { id: string } }
>('POST', '/ov-hv/cases/:id/uploads');

/** The body is the file's content. */
export const storeUpload = apiPath<{ id: string }>('PUT', '/ov-hv/uploads/:id/content');

export const registerDocument = apiPath<OfCase & HumanVerificationDocument>(
  'POST',
  '/ov-hv/cases/:id/documents',
);

export const registerFace = apiPath<OfCase & FaceCheck, { liveCaptureLinked: boolean }>(
  'POST',
  '/ov-hv/cases/:id/face-checks',
);

export const saveLocation = apiPath<OfLocation & HumanVerificationLocationClaim>(
  'PUT',
  '/ov-hv/cases/:id/locations/:type',
);

export const createChallenge = apiPath<OfLocation, { challenge: LocationChallenge }>(
  'POST',
  '/ov-hv/cases/:id/locations/:type/challenges',
);

export const saveLocationEvidence = apiPath<OfCase & HumanVerificationLocationEvidence>(
  'POST',
  '/ov-hv/cases/:id/location-evidence',
);

/** An error reply also has a list `missing`. */
export const submitCase = apiPath<OfCase>('POST', '/ov-hv/cases/:id/submit');
