import { createHash, randomUUID } from 'node:crypto';

import {
  type ConsentType,
  type EvidenceType,
  evidenceLimit,
  evidenceTypes,
  type FaceCheck,
  type HumanVerificationDocument,
  type HumanVerificationUploadRequest,
} from '../../../contract/verification/records';
import type { ApiRequest } from '../request';
import type { PersonalCase, Upload } from './cases';
import { requireConsent, requireOpen } from './identitySteps';
import { countryCode, oneOf, refuse, shortText } from './reading';

interface EvidenceRule {
  consent: ConsentType;
  part: 'document' | 'face';
  mimeTypes: RegExp;
}

const ofDocument: EvidenceRule = {
  consent: 'identity_verification',
  part: 'document',
  mimeTypes: /^(image\/(jpeg|png|webp|heic|heif)|application\/pdf|video\/mp4)$/,
};

const ofFace: EvidenceRule = {
  consent: 'biometric_processing',
  part: 'face',
  mimeTypes: /^(video\/(mp4|webm)|image\/jpeg)$/,
};

const rules: Record<EvidenceType, EvidenceRule> = {
  'government-document-front': ofDocument,
  'government-document-back': ofDocument,
  'face-live': ofFace,
  'face-fallback': ofFace,
};

function requireRight(personal: PersonalCase, type: EvidenceType): EvidenceRule {
  const rule = rules[type];
  requireConsent(personal, rule.consent);
  requireOpen(personal, rule.part);
  return rule;
}

export function authorizeUpload(
  personal: PersonalCase,
  request: ApiRequest<HumanVerificationUploadRequest>,
): { id: string } {
  const { fields } = request;
  const unknown = 'Unsupported evidence file type.';
  const evidenceType = oneOf(evidenceTypes, fields.evidenceType, unknown);
  const mimeType = shortText(request, 'mimeType');
  if (!requireRight(personal, evidenceType).mimeTypes.test(mimeType)) throw refuse(unknown);
  const sizeBytes = Number(fields.sizeBytes);
  if (!Number.isInteger(sizeBytes) || sizeBytes < 1 || sizeBytes >= evidenceLimit) {
    throw refuse('Evidence must be smaller than 25 MiB.');
  }
  const sha256 = shortText(request, 'sha256');
  if (!/^[\da-f]{64}$/.test(sha256)) throw refuse('The digest of the file is missing.');
  const id = randomUUID();
  const file = { id, evidenceType, mimeType, sizeBytes, sha256 };
  personal.evidence.uploads.push({ ...file, isStored: false, isUsed: false });
  return { id };
}

/** Finds the authorised upload, and checks the content's size and hash. */
export function matchUpload(personal: PersonalCase, id: string, bytes: Uint8Array): Upload {
  const upload = personal.evidence.uploads.find((one) => one.id === id);
  if (!upload) throw refuse('This upload was not announced.');
  requireRight(personal, upload.evidenceType);
  const digest = createHash('sha256').update(bytes).digest('hex');
  if (bytes.length !== upload.sizeBytes || digest !== upload.sha256) {
    throw refuse('The file did not arrive whole. Upload it again.');
  }
  return upload;
}

/** Marks uploads as used. Refuses those that are missing or already used. */
function useUploads(personal: PersonalCase, named: [unknown, EvidenceType][]): string[] {
  const uploads = named.map(([id, type]) => {
    const upload = personal.evidence.uploads.find((one) => one.id === id);
    const isFresh = upload?.evidenceType === type && upload.isStored && !upload.isUsed;
    if (!upload || !isFresh) throw refuse('Upload this evidence again before you register it.');
    return upload;
  });
  for (const upload of uploads) upload.isUsed = true;
  return uploads.map(({ id }) => id);
}

/** A repeated request is fine, as the first reply may have been lost. */
const isRepeated = (registered: { uploadIds: string[] } | undefined, ids: unknown[]) =>
  registered !== undefined && String(registered.uploadIds) === String(ids);

export function registerDocument(
  personal: PersonalCase,
  request: ApiRequest<HumanVerificationDocument>,
): void {
  requireConsent(personal, 'identity_verification');
  const { frontUploadId, backUploadId } = request.fields;
  const ids = [frontUploadId, backUploadId].filter(Boolean);
  if (isRepeated(personal.evidence.document, ids)) return;
  requireOpen(personal, 'document');
  const type = shortText(request, 'documentType');
  const country = countryCode(request, 'issuingCountryCode');
  const named: [unknown, EvidenceType][] = [[frontUploadId, 'government-document-front']];
  if (backUploadId) named.push([backUploadId, 'government-document-back']);
  const uploadIds = useUploads(personal, named);
  personal.evidence.document = { type, country, uploadIds };
}

export function registerFace(
  personal: PersonalCase,
  { fields }: ApiRequest<FaceCheck>,
): { liveCaptureLinked: boolean } {
  requireConsent(personal, 'biometric_processing');
  const isLive = fields.method === 'guided_live_capture';
  const method = oneOf(
    ['guided_live_capture', 'passport_photo_fallback'],
    fields.method,
    'This kind of face check is not supported.',
  );
  const named: [unknown, EvidenceType][] = isLive
    ? [
        [fields.videoUploadId, 'face-live'],
        [fields.frameUploadId, 'face-fallback'],
      ]
    : [[fields.uploadId, 'face-fallback']];
  const ids = named.map(([id]) => id);
  if (!isRepeated(personal.evidence.face, ids)) {
    requireOpen(personal, 'face');
    personal.evidence.face = { method, uploadIds: useUploads(personal, named) };
  }
  return { liveCaptureLinked: isLive };
}
