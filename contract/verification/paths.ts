/*
 * Declares the requests that carry an identity case from opening to submission, each with the
 * decoders for what it sends and receives. Opening or reading a case yields the id that the later
 * requests put in their path. A file takes three steps: authorizing it returns an upload id, its
 * bytes are stored under that id, and the document or face check then names it.
 */
import { boolean, constant, nullish, object, optional, regex, string } from 'decoders';

import { pathsWith } from '../api';
import {
  claims,
  consent,
  evidenceLimit,
  faceCheck,
  humanVerificationCase,
  humanVerificationProgress,
  identityDocument,
  locationChallenge,
  locationClaim,
  locationEvidence,
  locationType,
  savedNin,
  uploadRequest,
} from './records';

/** Of the edge function "ov-hv". People only reach their own case. */
const path = pathsWith({ service: 'functions', deadline: 30_000 });

const ofCase = { id: string };
const ofLocation = { ...ofCase, type: locationType };

export const openCase = path('POST /ov-hv/cases', {
  reply: { case: humanVerificationCase, locked: boolean },
});
export const readCurrentCase = path('GET /ov-hv/cases/current', {
  reply: { case: nullish(humanVerificationCase) },
});
export const readProgress = path('GET /ov-hv/cases/:id/progress', {
  request: ofCase,
  reply: { progress: humanVerificationProgress },
});

export const acceptConsent = path('POST /ov-hv/cases/:id/consents', {
  request: { ...ofCase, ...consent, accepted: constant(true) },
});
export const saveClaims = path('PUT /ov-hv/cases/:id/claims', {
  request: { ...ofCase, ...claims },
});
/**
 * The number is text, so that a leading zero counts: "01234567890" passes, ten digits don't.
 */
export const saveNin = path('PUT /ov-hv/cases/:id/nin', {
  request: { ...ofCase, nin: regex(/^\d{11}$/, 'Must have 11 digits') },
  reply: { nin: savedNin },
});

/** `isStored`: the same file has arrived before, and need not be sent again. */
export const authorizeUpload = path('POST /ov-hv/cases/:id/uploads', {
  request: { ...ofCase, ...uploadRequest },
  reply: { upload: object({ id: string, isStored: optional(boolean) }) },
});
/**
 * The id is the upload's, not the case's. Files must be smaller than `evidenceLimit`, so the
 * largest body is one byte less: 26,214,399.
 */
export const storeUpload = path('PUT /ov-hv/uploads/:id/content', {
  request: { id: string },
  upload: 'body',
  deadline: 60_000,
  maxBody: evidenceLimit - 1,
});
export const registerDocument = path('POST /ov-hv/cases/:id/documents', {
  request: { ...ofCase, ...identityDocument },
});
export const registerFace = path('POST /ov-hv/cases/:id/face-checks', {
  request: { ...ofCase, ...faceCheck },
  reply: { liveCaptureLinked: boolean },
});

export const saveLocation = path('PUT /ov-hv/cases/:id/locations/:type', {
  request: { ...ofLocation, ...locationClaim },
});
export const createChallenge = path('POST /ov-hv/cases/:id/locations/:type/challenges', {
  request: ofLocation,
  reply: { challenge: locationChallenge },
});
/**
 * Sends back the id and nonce from `createChallenge`, with exactly `samplesNeeded` readings. The
 * path has no location type, unlike that of the challenge.
 */
export const saveLocationEvidence = path('POST /ov-hv/cases/:id/location-evidence', {
  request: { ...ofCase, ...locationEvidence },
});

/** A refusal also has a list `missing`. */
export const submitCase = path('POST /ov-hv/cases/:id/submit', { request: ofCase });
