/*
 * An unfinished upload lives on the disk as two files with one id: a JSON note under `begun` with
 * what was announced, and the bytes so far, whose size is the offset. POST creates both, GET
 * reports the size, and PATCH appends until the size equals the announced length, then drops the
 * note and hands the bytes to `files.add`. In memory there is only the set of ids being written,
 * so progress outlasts a restart of the server.
 */
import { randomUUID } from 'node:crypto';
import { createWriteStream } from 'node:fs';
import { mkdir, readdir, readFile, rm, stat, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { pipeline } from 'node:stream/promises';
import { type Context, Hono } from 'hono';

import { maxFileInPieces, tooLarge } from '../../limits';
import type { Caller } from '../database';
import { limited } from '../uploads';
import { StorageError } from './errors';
import type { FileRef, Files } from './files';
import { requireHeaders } from './uploads';

interface Begun {
  ref: FileRef;
  replace: boolean;
  /** In bytes. */
  length: number;
  mimetype: string;
  cacheControl: string;
}

/** After it, the hosted service forgets what has arrived, too. In milliseconds. */
const day = 86_400_000;

/**
 * Takes large files in pieces, by the protocol tus 1.0.0: after a break, the phone asks how much has arrived,
 * and goes on from there.
 */
export function pieceRoutes(files: Files, callerOf: (context: Context) => Caller): Hono {
  const app = new Hono();
  const notes = join(files.directory, 'begun');
  const noteOf = (id: string) => join(notes, id);
  /** Uploads that a piece is being written to. */
  const busy = new Set<string>();

  async function forgetOld(): Promise<void> {
    for (const id of await readdir(notes)) {
      // Each piece renews the time of the bytes, so the day counts from the last one. A note
      // without bytes gets time 0 and goes at once.
      const { mtimeMs } = await stat(files.pathOf(id)).catch(() => ({ mtimeMs: 0 }));
      if (Date.now() - mtimeMs < day) continue;
      // The note goes last: if removing the bytes fails, it still leads the next round here.
      await files.removeBytes([id]);
      await rm(noteOf(id));
    }
  }

  async function findBegun(context: Context) {
    const id = context.req.param('id') ?? '';
    // The id becomes part of a path, so only the characters of a UUID pass, no dots or slashes. An
    // upload that is finished has no note either, and gets the same 404.
    const note = /^[\da-f-]{36}$/.test(id) && (await readFile(noteOf(id), 'utf8').catch(() => ''));
    if (!note) throw new StorageError(404, 'not_found', 'There is no such upload');
    const begun: Begun = JSON.parse(note);
    await files.requireRight(callerOf(context), begun.ref, begun.replace);
    return { id, begun, offset: (await stat(files.pathOf(id))).size };
  }

  app.use(async (context, next) => {
    await next();
    context.header('tus-resumable', '1.0.0');
  });

  app.post('/', async (context) => {
    const about = metadataOf(context.req.header('upload-metadata') ?? '');
    const begun: Begun = {
      ref: { bucket: about.bucketName ?? '', name: about.objectName ?? '' },
      replace: context.req.header('x-upsert') === 'true',
      length: Number(context.req.header('upload-length')),
      mimetype: about.contentType ?? 'application/octet-stream',
      cacheControl: `max-age=${about.cacheControl ?? 3600}`,
    };
    // A missing header gives NaN, for which `<= 0` would be false too. Asked this way round, NaN
    // is refused like 0.
    if (!(begun.length > 0)) throw new StorageError(400, 'InvalidRequest', 'The length is missing');
    if (begun.length > maxFileInPieces) tooLarge();
    requireHeaders(begun);
    await files.requireRight(callerOf(context), begun.ref, begun.replace);
    await mkdir(notes, { recursive: true });
    await forgetOld();
    const id = randomUUID();
    // Bytes before note: `forgetOld`, run by another request in between, would take a note without
    // bytes for an old one and delete it.
    await writeFile(files.pathOf(id), '');
    await writeFile(noteOf(id), JSON.stringify(begun));
    const { origin, pathname } = new URL(context.req.url);
    return context.body(null, 201, { location: `${origin}${pathname}/${id}` });
  });

  // Also answers HEAD, which is what phones send.
  app.get('/:id', async (context) => {
    const { begun, offset } = await findBegun(context);
    const headers = { 'upload-offset': String(offset), 'upload-length': String(begun.length) };
    return context.body(null, 200, { ...headers, 'cache-control': 'no-store' });
  });

  app.patch('/:id', async (context) => {
    const { id, begun, offset } = await findBegun(context);
    // A missing header gives NaN, which equals no offset. Nothing is awaited from here to
    // `busy.add`, so two requests can't both enter with the same id.
    if (busy.has(id) || Number(context.req.header('upload-offset')) !== offset) {
      throw new StorageError(409, 'Conflict', 'The upload is at another place');
    }
    busy.add(id);
    try {
      // Only what is still missing may come: with 10 bytes announced and 6 stored, a chunk that
      // goes beyond 4 is refused before it is written.
      const piece = limited(context.req.raw.body ?? [], begun.length - offset);
      // Appending keeps what arrived before a break, and the next GET counts it.
      await pipeline(piece, createWriteStream(files.pathOf(id), { flags: 'a' }));
      const { size } = await stat(files.pathOf(id));
      if (size === begun.length) {
        // Without its note, neither `findBegun` nor `forgetOld` finds the id any more: the bytes
        // are now left to `files.add`.
        await rm(noteOf(id));
        const { mimetype, cacheControl } = begun;
        const described = { mimetype, cacheControl };
        await files.add(callerOf(context), begun.ref, id, described, begun.replace);
      }
      return context.body(null, 204, { 'upload-offset': String(size) });
    } finally {
      // After a broken connection, too: otherwise each later piece would get a 409.
      busy.delete(id);
    }
  });

  return app;
}

/** "bucketName cGFwZXJz,objectName YS50eHQ=" */
const metadataOf = (header: string): Partial<Record<string, string>> =>
  Object.fromEntries(
    header.split(',').map((entry) => {
      const [name = '', value = ''] = entry.trim().split(' ');
      return [name, Buffer.from(value, 'base64').toString()];
    }),
  );
