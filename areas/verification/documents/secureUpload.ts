/*
 * Reads an evidence file whole, announces its type, size and SHA-256 digest to the server, and
 * sends the bytes only if the server doesn't report them as stored. The returned id is not part of
 * the case yet: the caller has to register it.
 */
import { toHex } from '@/base/bytes/hex';
import { type EvidenceType, evidenceLimit } from '@/contract/verification/records';
import { sha256 } from '@/platform/security/digest';
import { files } from '@/platform/storage/files';
import {
  authorizeHumanVerificationUpload,
  uploadHumanVerificationEvidence,
} from '../requests/evidence';

/** Offered by the file picker. */
export const evidenceMimeTypes = [
  'image/jpeg',
  'image/png',
  'image/webp',
  'image/heic',
  'image/heif',
  'application/pdf',
  'video/mp4',
] as const;

export interface EvidenceFile {
  uri: string;
  mimeType: string;
}

/** Uploads an evidence file. Returns its id for the registration. */
export async function secureUpload(
  caseId: string,
  evidenceType: EvidenceType,
  { uri, mimeType }: EvidenceFile,
  signal?: AbortSignal,
): Promise<string> {
  const bytes = await files.read(uri);
  // The limit itself is already refused, and so is an empty file, before the server hears of it.
  if (bytes.length === 0 || bytes.length >= evidenceLimit) {
    throw new Error('Evidence must be smaller than 25 MiB.');
  }
  const { upload } = await authorizeHumanVerificationUpload(caseId, {
    evidenceType,
    mimeType,
    sizeBytes: bytes.length,
    sha256: toHex(await sha256(bytes)),
  });
  if (!upload.isStored) {
    await uploadHumanVerificationEvidence(upload.id, bytes, mimeType, signal);
  }
  return upload.id;
}
