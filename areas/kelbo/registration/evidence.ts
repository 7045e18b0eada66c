/*
 * Gets a file from the person and sends it to a registration as evidence. `chooseEvidence` picks
 * it, reads it into memory and checks its size and type against the rules it is given.
 * `sendEvidence` takes the result, sends it as base64 and accepts only an answer that confirms the
 * upload. Both get their limits and messages from `EvidenceRules`, so one path serves places with
 * different rules.
 */
import { toBase64 } from '@/base/bytes/base64';
import { PlainFailure } from '@/base/failure';
import { evidenceTypeOf, evidenceTypes, mostEvidenceBytes } from '@/contract/kelbo/evidenceFiles';
import { uploadEvidence } from '@/contract/kelbo/registration';
import { pickDocument } from '@/platform/media/documentPicker';
import {
  documentSide,
  pickImage,
  requestPhotoPermission,
  takePhoto,
} from '@/platform/media/imageLibrary';
import { files } from '@/platform/storage/files';
import { askRegistration } from './registrationService';

export type EvidenceSource = 'document' | 'camera' | 'gallery';

/** What a place for files accepts, and what people read when it doesn't. */
export interface EvidenceRules {
  types: readonly string[];
  /**
   * Inclusive: a file of exactly this size is accepted.
   */
  maxBytes: number;
  /** For pictures without a name. */
  pictureName: string;
  noCamera: string;
  wrongType: string;
  wrongSize: string;
  unconfirmed: string;
}

export const registrationRules: EvidenceRules = {
  types: evidenceTypes,
  maxBytes: mostEvidenceBytes,
  pictureName: 'Company-photo',
  noCamera: 'Camera permission is required to photograph evidence.',
  wrongType: 'Select a PDF, JPEG, PNG or WebP file.',
  wrongSize: 'Each attachment must be between 1 byte and 10 MiB.',
  unconfirmed: 'Upload has not been confirmed.',
};

interface EvidenceFile {
  name: string;
  type: string;
  bytes: Uint8Array;
}

const pictureQuality = 0.85;

async function pick(source: EvidenceSource, { types, noCamera }: EvidenceRules) {
  if (source === 'document') return pickDocument(types);
  if (source === 'gallery') return pickImage(pictureQuality, documentSide);
  // Only the camera path asks for permission here. A refusal is an error with a message, while
  // cancelling gives null.
  if (!(await requestPhotoPermission())) throw new PlainFailure(noCamera);
  return takePhoto(pictureQuality, documentSide);
}

/** Lets the person choose a file. Null if they cancel. */
export async function chooseEvidence(
  source: EvidenceSource,
  rules: EvidenceRules,
): Promise<EvidenceFile | null> {
  const picked = await pick(source, rules);
  if (!picked) return null;
  const { types, maxBytes, pictureName, wrongType, wrongSize } = rules;
  // Not even read, as it may not fit into the phone's memory.
  if (picked.size !== undefined && picked.size > maxBytes) throw new PlainFailure(wrongSize);
  const bytes = await files.read(picked.uri).catch(() => {
    throw new PlainFailure(wrongSize);
  });
  // The picker has made a copy.
  files.remove(picked.uri);
  // Measures what was really read, whatever size the picker has told. An empty file is refused
  // too.
  if (bytes.length === 0 || bytes.length > maxBytes) throw new PlainFailure(wrongSize);
  // The type comes from the content, not from the name or the picker, so a renamed file is still
  // judged by what it is.
  const type = evidenceTypeOf(bytes);
  if (!type || !types.includes(type)) throw new PlainFailure(wrongType);
  // Takes what follows the slash: "image/png" gives "png", "application/pdf" gives "pdf". JPEG is
  // set apart to get "jpg". A picture without a name becomes, for example, "Company-photo.png".
  const ending = type === 'image/jpeg' ? 'jpg' : type.replace(/.*\//, '');
  return { name: picked.name || `${pictureName}.${ending}`, type, bytes };
}

/** Adds a file to a registration. */
export async function sendEvidence(
  owner: string,
  registrationId: string,
  slot: string,
  { name, type, bytes }: EvidenceFile,
  { unconfirmed }: EvidenceRules,
) {
  // The name is cut to 180 characters. `byte_size` counts the bytes of the file, not the longer
  // base64 text.
  const received = await askRegistration(owner, uploadEvidence, {
    id: registrationId,
    slot,
    original_name: name.slice(0, 180),
    mime_type: type,
    byte_size: bytes.length,
    content_base64: toBase64(bytes),
  });
  // An answer alone isn't enough: in any other state the file counts as not uploaded.
  if (received.upload_state !== 'received_unreviewed') throw new PlainFailure(unconfirmed);
  return received;
}
