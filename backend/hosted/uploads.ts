import type { HonoRequest } from 'hono';

import { tooLarge } from '../limits';

/** What comes over the network, while it is read. */
export type Chunks = AsyncIterable<Uint8Array>;

/** In bytes. A small picture may come along with a large one. */
const maxField = 250_000;

/** The whole of something small. */
export async function readAll(chunks: Chunks): Promise<Buffer> {
  const read: Uint8Array[] = [];
  for await (const chunk of chunks) read.push(chunk);
  return Buffer.concat(read);
}

export function bodyOf(request: HonoRequest, maxSize: number): Chunks {
  if (Number(request.header('content-length') ?? 0) > maxSize) tooLarge();
  return limited(request.raw.body ?? [], maxSize);
}

/** Refuses more than this many bytes. */
export async function* limited(chunks: Chunks | [], maxSize: number): Chunks {
  let size = 0;
  for await (const chunk of chunks) {
    size += chunk.length;
    if (size > maxSize) tooLarge();
    yield chunk;
  }
}

interface Form {
  fields: Record<string, string>;
  type: string;
  content: Chunks;
}

/** The file comes last: what follows it isn't read. */
export async function readForm(request: HonoRequest, maxSize: number): Promise<Form> {
  const body = bodyOf(request, maxSize);
  const boundary = /boundary="?([^";]+)/.exec(request.header('content-type') ?? '')?.[1];
  if (!boundary) throw broken();
  const parts = new Parts(body, boundary);
  const fields: Record<string, string> = {};
  for (;;) {
    const headers = await parts.nextHeaders();
    if (/; *filename=/i.test(headers)) {
      const type = /^content-type: *(.+)$/im.exec(headers)?.[1]?.trim();
      return { fields, type: type ?? 'application/octet-stream', content: parts.content() };
    }
    const name = /; *name="([^"]*)"/i.exec(headers)?.[1] ?? '';
    fields[name] = await readText(parts.content());
  }
}

const broken = () => new SyntaxError('The form is broken, or has no file.');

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
    if (!this.hasBegun) await readText(this.content());
    this.hasBegun = true;
    return readText(this.until(Buffer.from('\r\n\r\n')));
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

async function readText(chunks: Chunks): Promise<string> {
  let text = Buffer.alloc(0);
  for await (const chunk of chunks) {
    text = Buffer.concat([text, chunk]);
    if (text.length > maxField) throw broken();
  }
  return text.toString();
}
