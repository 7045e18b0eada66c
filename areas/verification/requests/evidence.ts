import * as paths from '@/contract/verification/paths';
import type {
  HumanVerificationDocument,
  HumanVerificationLocationClaim,
  HumanVerificationLocationEvidence,
  HumanVerificationUploadRequest,
  LocationType,
} from '@/contract/verification/records';
import { askVerification } from './request';

export const authorizeHumanVerificationUpload = (
  id: string,
  request: HumanVerificationUploadRequest,
) => askVerification('upload', paths.authorizeUpload, { id, ...request });

export const registerHumanVerificationDocument = (
  id: string,
  document: HumanVerificationDocument,
) => askVerification('evidence', paths.registerDocument, { id, ...document });

export const registerHumanVerificationLiveCapture = (
  id: string,
  videoUploadId: string,
  frameUploadId: string,
) => {
  const method = 'guided_live_capture';
  const check = { id, method, videoUploadId, frameUploadId } as const;
  return askVerification('evidence', paths.registerFace, check);
};

export const registerHumanVerificationFallbackFace = (
  id: string,
  uploadId: string,
  guidedVideoUploadId?: string,
) => {
  const method = 'passport_photo_fallback';
  const check = { id, method, uploadId, guidedVideoUploadId } as const;
  return askVerification('evidence', paths.registerFace, check);
};

export const saveHumanVerificationLocationClaim = (
  id: string,
  type: LocationType,
  claim: HumanVerificationLocationClaim,
) => askVerification('evidence', paths.saveLocation, { id, type, ...claim });

export const createHumanVerificationLocationChallenge = (id: string, type: LocationType) =>
  askVerification('evidence', paths.createChallenge, { id, type });

export const submitHumanVerificationLocationEvidence = (
  id: string,
  evidence: HumanVerificationLocationEvidence,
) => askVerification('evidence', paths.saveLocationEvidence, { id, ...evidence });

export const submitHumanVerificationCase = (id: string) =>
  askVerification('evidence', paths.submitCase, { id });
