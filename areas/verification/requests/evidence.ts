import type {
  HumanVerificationDocument,
  HumanVerificationLocationClaim,
  HumanVerificationLocationEvidence,
  HumanVerificationUploadRequest,
  LocationChallenge,
  LocationType,
} from '@/contract/verification';
import { askVerification } from './request';

export const authorizeHumanVerificationUpload = (
  caseId: string,
  request: HumanVerificationUploadRequest,
) =>
  askVerification<{ upload: { id: string } }>(
    'upload',
    'POST',
    `/cases/${caseId}/uploads`,
    request,
  );

export const registerHumanVerificationDocument = (
  caseId: string,
  document: HumanVerificationDocument,
) => askVerification('evidence', 'POST', `/cases/${caseId}/documents`, document);

const registerFace = (caseId: string, check: object) =>
  askVerification<{ liveCaptureLinked: boolean }>(
    'evidence',
    'POST',
    `/cases/${caseId}/face-checks`,
    check,
  );

export const registerHumanVerificationLiveCapture = (
  caseId: string,
  videoUploadId: string,
  frameUploadId: string,
) => registerFace(caseId, { method: 'guided_live_capture', videoUploadId, frameUploadId });

/** For those who can't be filmed. It doesn't make a case complete. */
export const registerHumanVerificationFallbackFace = (
  caseId: string,
  uploadId: string,
  guidedVideoUploadId?: string,
) => registerFace(caseId, { method: 'passport_photo_fallback', uploadId, guidedVideoUploadId });

export const saveHumanVerificationLocationClaim = (
  caseId: string,
  locationType: LocationType,
  claim: HumanVerificationLocationClaim,
) => askVerification('evidence', 'PUT', `/cases/${caseId}/locations/${locationType}`, claim);

export const createHumanVerificationLocationChallenge = (
  caseId: string,
  locationType: LocationType,
) =>
  askVerification<{ challenge: LocationChallenge }>(
    'evidence',
    'POST',
    `/cases/${caseId}/locations/${locationType}/challenges`,
  );

export const submitHumanVerificationLocationEvidence = (
  caseId: string,
  evidence: HumanVerificationLocationEvidence,
) => askVerification('evidence', 'POST', `/cases/${caseId}/location-evidence`, evidence);

export const submitHumanVerificationCase = (caseId: string) =>
  askVerification('evidence', 'POST', `/cases/${caseId}/submit`);
