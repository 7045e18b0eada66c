/*
 * Turns a request into an `Upload` whose bytes are still a stream, read only as the storage
 * consumes it and limited to `maxFile`. The check of the headers is separate, because uploads in
 * pieces need it as well.
 */
import type { Context } from 'hono';

import { maxFile } from '../../limits';
import { bodyOf, readForm } from '../uploads';
import { StorageError } from './errors';
import type { Upload } from './files';

/** Browsers send Blobs as a form, everything else as the plain body. */
export async function readUpload({ req }: Context): Promise<Upload> {
  const mimetype = req.header('content-type') ?? 'application/octet-stream';
  if (!mimetype.startsWith('multipart/form-data')) {
    const cacheControl = req.header('cache-control') ?? 'max-age=3600';
    return { bytes: bodyOf(req, maxFile), mimetype, cacheControl };
  }
  // `readForm` stops at the file, so `cacheControl` counts only if its field comes earlier.
  const { fields, type, content } = await readForm(req, maxFile);
  return { bytes: content, mimetype: type, cacheControl: `max-age=${fields.cacheControl ?? 3600}` };
}

/** Both become headers of the file. */
export function requireHeaders({ mimetype, cacheControl }: Omit<Upload, 'bytes'>): void {
  // Space to tilde, so a line break or an "ü" is refused. Empty text passes.
  if (/^[\x20-\x7e]*$/.test(mimetype + cacheControl)) return;
  const message = 'The type or the time to keep it is unreadable';
  throw new StorageError(400, 'InvalidRequest', message);
}
