import { serviceRole } from '../../hosted/database';
import type { Backend } from '../area';

const bucket = 'ov-hv-evidence';

export async function storeEvidence({ files, vault }: Backend, id: string, bytes: Uint8Array) {
  const file = { bytes: vault.seal(bytes), mimetype: 'application/octet-stream', cacheControl: '' };
  await files.save(serviceRole, { bucket, name: id }, file, true);
}
