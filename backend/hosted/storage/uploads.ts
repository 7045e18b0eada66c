import type { Context } from 'hono';

import { maxFile, tooLarge } from '../../limits';
import { StorageError } from './errors';
import type { Upload } from './files';

type Chunks = AsyncIterable<Uint8Array>;

/** In bytes. */
const maxField = 1000;

const broken = () => new StorageError(400, 'InvalidRequest', 'The form is broken, or has no file');

/**
 * The file's bytes come from the network while they are read. Browsers send Blobs as a form, everything else
 * as the plain body.
 */
export async function readUpload({ req }: Context): Promise<Upload> {
  if (Number(req.header('content-length') ?? 0) > maxFile) tooLarge();
  const contentType = req.header('content-type') ?? 'application/octet-stream';
  const chunks = limited(req.raw.body ?? [], maxFile);
  if (!contentType.startsWith('multipart/form-data')) {
    const cacheControl = req.header('cache-control') ?? 'max-age=3600';
    return { bytes: chunks, mimetype: contentType, cacheControl };
  }
  const boundary = /boundary="?([^";]+)/.exec(contentType)?.[1];
  if (!boundary) throw broken();
  return readForm(new Parts(chunks, boundary));
}

/** Both become headers of the file. */
export function requireHeaders({ mimetype, cacheControl }: Omit<Upload, 'bytes'>): void {
  if (/^[\x20-\x7e]*$/.test(mimetype + cacheControl)) return;
  const message = 'The type or the time to keep it is unreadable';
  throw new StorageError(400, 'InvalidRequest', message);
}

/** Refuses more than this many bytes. */
export async function* limited(chunks: Chunks | [], most: number): Chunks {
  let size = 0;
  for await (const chunk of chunks) {
    size += chunk.length;
    if (size > most) tooLarge();
    yield chunk;
  }
}

/** The file comes last: what follows it isn't read. */
async function readForm(parts: Parts): Promise<Upload> {
  let maxAge = '3600';
  for (;;) {
    const headers = await parts.nextHeaders();
    if (/filename=/i.test(headers)) {
      const mimetype = /^content-type: *(.+)$/im.exec(headers)?.[1]?.trim();
      return {
        bytes: parts.content(),
        mimetype: mimetype ?? 'application/octet-stream',
        cacheControl: `max-age=${maxAge}`,
      };
    }
    const value = await collect(parts.content());
    if (/name="cacheControl"/i.test(headers)) maxAge = value;
  }
}

/** The parts of a form, one after the other. */
class Parts {
  private readonly chunks: AsyncIterator<Uint8Array>;
  private readonly end: Buffer;
  // The first boundary may have no line break before it.
  private rest: Buffer = Buffer.from('\r\n');
  private hasBegun = false;

  constructor(chunks: Chunks, boundary: string) {
    this.chunks = chunks[Symbol.asyncIterator]();
    this.end = Buffer.from(`\r\n--${boundary}`);
  }

  async nextHeaders(): Promise<string> {
    if (!this.hasBegun) await collect(this.content());
    this.hasBegun = true;
    return collect(this.until(Buffer.from('\r\n\r\n')));
  }

  content = (): Chunks => this.until(this.end);

  private async *until(end: Buffer): Chunks {
    for (let place = this.rest.indexOf(end); ; place = this.rest.indexOf(end)) {
      // What is left may be the beginning of the end.
      const ready = place < 0 ? Math.max(this.rest.length - end.length + 1, 0) : place;
      if (ready) yield this.rest.subarray(0, ready);
      this.rest = this.rest.subarray(place < 0 ? ready : place + end.length);
      if (place >= 0) return;
      const { value, done } = await this.chunks.next();
      if (done) throw broken();
      this.rest = Buffer.concat([this.rest, value]);
    }
  }
}

async function collect(chunks: Chunks): Promise<string> {
  let text = Buffer.alloc(0);
  for await (const chunk of chunks) {
    text = Buffer.concat([text, chunk]);
    if (text.length > maxField) throw broken();
  }
  return text.toString();
}
