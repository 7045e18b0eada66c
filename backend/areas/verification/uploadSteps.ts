/*
 * Keeps account of evidence files from their announcement to their replacement. `authorizeUpload`
 * notes size and hash of a coming file, `matchUpload` holds the received bytes against them, and
 * `registerDocument` or `registerFace` puts stored files to use. An upload therefore goes from
 * announced to `isStored` to `isUsed`, and each step refuses those that haven't reached the one
 * before. `replacedUploads` then names the used files to which neither document nor face refers
 * any more. The bytes themselves are stored elsewhere.
 */
import { createHash, randomUUID } from 'node:crypto';

import {
  type ConsentType,
  type EvidenceType,
  evidenceLimit,
  type FaceCheck,
  type HumanVerificationDocument,
  type HumanVerificationUploadRequest,
} from '../../../contract/verification/records';
import { noteCorrected, type PersonalCase, type Upload } from './cases';
import { requireConsent, requireOpen } from './identitySteps';
import { refuse } from './refuse';

/**
 * What a type of evidence requires: the consent the person must have given, the part of the case
 * that must be open, and the accepted file types.
 */
interface EvidenceRule {
  consent: ConsentType;
  part: 'document' | 'face';
  /**
   * Anchored at both ends, so that a longer text which merely contains an accepted type doesn't
   * pass.
   */
  mimeTypes: RegExp;
}

const biometric = { consent: 'biometric_processing', part: 'face' } as const;

const ofDocument: EvidenceRule = {
  consent: 'identity_verification',
  part: 'document',
  mimeTypes: /^(image\/(jpeg|png|webp|heic|heif)|application\/pdf|video\/mp4)$/,
};

/**
 * The record type demands a rule for each evidence type, so a new one without a rule doesn't
 * compile.
 */
const rules: Record<EvidenceType, EvidenceRule> = {
  'government-document-front': ofDocument,
  'government-document-back': ofDocument,
  'face-live': { ...biometric, mimeTypes: /^video\/(mp4|webm)$/ },
  'face-fallback': { ...biometric, mimeTypes: /^image\/jpeg$/ },
};

/**
 * Returns the rule that it has checked, so that `authorizeUpload` can go on to the file type.
 */
function requireRight(personal: PersonalCase, type: EvidenceType): EvidenceRule {
  const rule = rules[type];
  requireConsent(personal, rule.consent);
  requireOpen(personal, rule.part);
  return rule;
}

export function authorizeUpload(
  personal: PersonalCase,
  { evidenceType, mimeType, sizeBytes, sha256 }: HumanVerificationUploadRequest,
): { id: string; isStored: boolean } {
  // A PDF passes as the front of a document, but not as a face.
  if (!requireRight(personal, evidenceType).mimeTypes.test(mimeType)) {
    throw refuse('Unsupported evidence file type.');
  }
  // An empty file is refused, and so is one of exactly the limit.
  if (sizeBytes < 1 || sizeBytes >= evidenceLimit) {
    throw refuse('Evidence must be smaller than 25 MiB.');
  }
  const { uploads } = personal.evidence;
  // The phone heard nothing of its first try.
  const announced = uploads.find(
    (one) => one.evidenceType === evidenceType && one.sha256 === sha256 && !one.isUsed,
  );
  // The same id comes back instead of a second entry, and `isStored` tells the phone whether the
  // bytes have already arrived. A used upload doesn't match, so the same file can be announced
  // anew after its registration.
  if (announced) return { id: announced.id, isStored: announced.isStored };
  const file = { id: randomUUID(), evidenceType, mimeType, sizeBytes, sha256 };
  uploads.push({ ...file, isStored: false, isUsed: false });
  return { id: file.id, isStored: false };
}

/** Finds the authorised upload, and checks the content's size and hash. */
export function matchUpload(personal: PersonalCase, id: string, bytes: Uint8Array): Upload {
  const upload = personal.evidence.uploads.find((one) => one.id === id);
  if (!upload) throw refuse('This upload was not announced.');
  // Consent and state are checked again, as they may have changed since the upload was announced.
  requireRight(personal, upload.evidenceType);
  // The hash is compared as lowercase hex, so it has to be announced in that form.
  const digest = createHash('sha256').update(bytes).digest('hex');
  if (bytes.length !== upload.sizeBytes || digest !== upload.sha256) {
    throw refuse('The file did not arrive whole. Upload it again.');
  }
  return upload;
}

/** Marks uploads as used. Refuses those that are missing or already used, except for `kept`. */
function useUploads(
  personal: PersonalCase,
  named: [unknown, EvidenceType][],
  kept: readonly string[] = [],
): string[] {
  // All are checked before the first is marked: if the back is refused, the front stays unused and
  // can be registered later.
  const uploads = named.map(([id, type]) => {
    const upload = personal.evidence.uploads.find((one) => one.id === id);
    // A used upload passes only if the present document already refers to it.
    const isFresh = upload?.isStored && (!upload.isUsed || kept.includes(upload.id));
    // Also stops a back from being registered as a front.
    if (upload?.evidenceType !== type || !isFresh)
      throw refuse('Upload this evidence again before you register it.');
    return upload;
  });
  for (const upload of uploads) upload.isUsed = true;
  // Keeps the order of `named`, on which `isRepeated` and the search for the saved back rely.
  return uploads.map(({ id }) => id);
}

/** A repeated request is fine, as the first reply may have been lost. */
const isRepeated = (registered: { uploadIds: string[] } | undefined, ids: unknown[]) =>
  registered !== undefined && String(registered.uploadIds) === String(ids);

export function registerDocument(
  personal: PersonalCase,
  { documentType, issuingCountryCode, frontUploadId, backUploadId }: HumanVerificationDocument,
): void {
  requireConsent(personal, 'identity_verification');
  const { document } = personal.evidence;
  // Phones don't know the back that was saved on an earlier visit: it stays until a new one comes.
  const [, savedBack] = document?.type === documentType ? document.uploadIds : [];
  // If f1 and b1 are registered and a request brings only f2, the result is f2 and b1. With
  // another type of document, b1 is not taken over.
  const back = backUploadId ?? savedBack;
  // Before `requireOpen`, so that a repeated request succeeds even if the case has been submitted
  // in the meantime.
  if (isRepeated(document, back ? [frontUploadId, back] : [frontUploadId])) return;
  requireOpen(personal, 'document');
  const named: [unknown, EvidenceType][] = [[frontUploadId, 'government-document-front']];
  if (back) named.push([back, 'government-document-back']);
  // One side of a document can be replaced, or its back follow later.
  const uploadIds = useUploads(personal, named, document?.uploadIds);
  personal.evidence.document = { type: documentType, country: issuingCountryCode, uploadIds };
  noteCorrected(personal, 'identity_document');
}

/**
 * Unlike a document, a face is replaced as a whole: no earlier uploads are passed on as kept, so a
 * new check needs new files.
 */
export function registerFace(
  personal: PersonalCase,
  { method, videoUploadId, frameUploadId, uploadId }: FaceCheck,
): { liveCaptureLinked: boolean } {
  requireConsent(personal, 'biometric_processing');
  const isLive = method === 'guided_live_capture';
  // A live capture needs both its video and a still frame, the fallback a single picture.
  const named: [unknown, EvidenceType][] = isLive
    ? [
        [videoUploadId, 'face-live'],
        [frameUploadId, 'face-fallback'],
      ]
    : [[uploadId, 'face-fallback']];
  const ids = named.map(([id]) => id);
  // A repetition changes nothing but gets the same reply as the first request.
  if (!isRepeated(personal.evidence.face, ids)) {
    requireOpen(personal, 'face');
    personal.evidence.face = { method, uploadIds: useUploads(personal, named) };
    noteCorrected(personal, 'face_capture');
  }
  return { liveCaptureLinked: isLive };
}

/** Papers and faces that others have replaced. */
export function replacedUploads({ evidence }: PersonalCase): string[] {
  const { uploads, document, face } = evidence;
  // Uploads that are announced or stored but not yet used don't count as replaced, since their
  // registration may still come. If f2 has replaced f1 beside b1, the result is f1 alone.
  const kept = new Set([...(document?.uploadIds ?? []), ...(face?.uploadIds ?? [])]);
  return uploads.filter(({ id, isUsed }) => isUsed && !kept.has(id)).map(({ id }) => id);
}
