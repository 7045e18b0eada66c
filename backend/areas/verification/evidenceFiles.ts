/*
 * Stores and removes uploaded evidence as files named by person and upload id.
 */
import { serviceRole } from '../../hosted/database';
import type { Backend } from '../area';

const bucket = 'ov-hv-evidence';

/**
 * The names must be built exactly as in storeEvidence, or the files won't be found.
 */
export const removeEvidence = ({ files }: Backend, userId: string, ids: readonly string[]) =>
  files.remove(
    serviceRole,
    bucket,
    ids.map((id) => `${userId}/${id}`),
  );

export async function storeEvidence(
  { files, vault }: Backend,
  userId: string,
  id: string,
  bytes: Uint8Array,
): Promise<void> {
  // The bytes are sealed before saving, so the stored file is no longer an image or document and
  // gets a neutral type.
  const file = { bytes: vault.seal(bytes), mimetype: 'application/octet-stream', cacheControl: '' };
  await files.save(serviceRole, { bucket, name: `${userId}/${id}` }, file, true);
}
