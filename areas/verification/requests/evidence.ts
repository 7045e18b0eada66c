/*
 * Requests that add evidence to a case and finally submit it. Files go in steps: an upload is
 * authorised, its content is stored, and the document or face is then registered by the ids of its
 * uploads. A GPS proof likewise needs a challenge first, whose id and nonce go back with the
 * samples. All requests go through `ask`, and uploads have their own failure text.
 */
import * as paths from '@/contract/verification/paths';
import type {
  HumanVerificationDocument,
  HumanVerificationLocationClaim,
  HumanVerificationLocationEvidence,
  HumanVerificationUploadRequest,
  LocationType,
} from '@/contract/verification/records';
import { ask } from '@/server/ask';
import { ServerRefusal } from '@/server/requestErrors';

const options = { failure: 'Human Verification request failed.' };
const uploadOptions = { failure: 'Unable to upload verification evidence.' };

export const authorizeHumanVerificationUpload = (
  id: string,
  request: HumanVerificationUploadRequest,
) => ask(paths.authorizeUpload, { id, ...request }, uploadOptions);

/** Uploads the content of an authorised upload. Only fails if it makes no progress for a minute. */
export const uploadHumanVerificationEvidence = (
  id: string,
  bytes: Uint8Array,
  type: string,
  signal?: AbortSignal,
) => ask(paths.storeUpload, { id }, { ...uploadOptions, file: { bytes, type }, signal });

export const registerHumanVerificationDocument = (
  id: string,
  document: HumanVerificationDocument,
) => ask(paths.registerDocument, { id, ...document }, options);

/**
 * Needs the ids of two uploads, the video and a frame. It shares its path with the fallback below,
 * and `method` tells the two apart.
 */
export const registerHumanVerificationLiveCapture = (
  id: string,
  videoUploadId: string,
  frameUploadId: string,
) => {
  const method = 'guided_live_capture';
  // `as const` keeps `method` as this exact text in the type. Without it the type would widen to
  // any string.
  const check = { id, method, videoUploadId, frameUploadId } as const;
  return ask(paths.registerFace, check, options);
};

export const registerHumanVerificationFallbackFace = (
  id: string,
  uploadId: string,
  guidedVideoUploadId?: string,
) => {
  const method = 'passport_photo_fallback';
  // The photo is required here, while the guided video is optional and stays undefined if there is
  // none.
  const check = { id, method, uploadId, guidedVideoUploadId } as const;
  return ask(paths.registerFace, check, options);
};

export const saveHumanVerificationLocationClaim = (
  id: string,
  type: LocationType,
  claim: HumanVerificationLocationClaim,
) => ask(paths.saveLocation, { id, type, ...claim }, options);

export const createHumanVerificationLocationChallenge = (id: string, type: LocationType) =>
  ask(paths.createChallenge, { id, type }, options);

/**
 * The evidence must carry the challenge made for the same case, as `collectGps` does by using one
 * id for both requests.
 */
export const submitHumanVerificationLocationEvidence = (
  id: string,
  evidence: HumanVerificationLocationEvidence,
) => ask(paths.saveLocationEvidence, { id, ...evidence }, options);

/** Says what is missing, if something is. */
export const submitHumanVerificationCase = (id: string) =>
  ask(paths.submitCase, { id }, options).catch((error) => {
    // With the message `Evidence is incomplete.` and the missing parts `nin` and `face`, the
    // person reads `Evidence is incomplete. Missing: nin, face.` Other errors are passed on
    // unchanged, so they keep their type.
    const missing = error instanceof ServerRefusal ? error.fields.missing : null;
    throw Array.isArray(missing)
      ? new Error(`${error.message} Missing: ${missing.join(', ')}.`)
      : error;
  });
