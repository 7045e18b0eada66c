/*
 * Keeps the files of both clouds in one bucket of the backend's storage, under
 * `cloud/email/title`. An upload starts with a folder and a title, gathers its pieces in memory,
 * and is saved in one go when the last has come. Pieces have to arrive in order and without gaps.
 */
import { randomUUID } from 'node:crypto';
import type { Context } from 'hono';

import { Refusal } from '../../areas/area';
import { serviceRole } from '../../hosted/database';
import type { Files, StoredFile } from '../../hosted/storage/files';
import type { CloudName } from './accounts';

export const cloudBucket = 'clouds';

export interface CloudFolder {
  cloud: CloudName;
  email: string;
}

interface CloudFile extends StoredFile {
  /** Without its folder. */
  title: string;
}

interface StartedUpload {
  folder: CloudFolder;
  title: string;
  pieces: Buffer[];
}

/** The files that the app keeps at its people's clouds. */
export class CloudFiles {
  /**
   * By the upload's id. They live only in this process, so a restart ends all of them.
   */
  private readonly uploads = new Map<string, StartedUpload>();

  constructor(private readonly files: Files) {}

  async list({ cloud, email }: CloudFolder): Promise<CloudFile[]> {
    // The slash at the end keeps out folders whose e-mail address merely begins with this one. The
    // same length is then cut off the names to get the titles.
    const path = `${cloud}/${email}/`;
    const found = await this.files.list(serviceRole, cloudBucket, path);
    return found.map((file) => ({ ...file, title: file.name.slice(path.length) }));
  }

  async find(folder: CloudFolder, title: string): Promise<CloudFile> {
    const found = (await this.list(folder)).find((file) => file.title === title);
    if (found) return found;
    throw new Refusal(404, 'itemNotFound', 'There is no such file.');
  }

  /** Returns the upload's id. The old file stays until the new one is whole. */
  startUpload(folder: CloudFolder, title: string): string {
    const id = randomUUID();
    this.uploads.set(id, { folder, title, pieces: [] });
    return id;
  }

  /** Takes the next piece, as its `Content-Range` says. Returns the file once it is whole. */
  async takePiece(context: Context): Promise<CloudFile | null> {
    const id = context.req.param('id') ?? '';
    const upload = this.uploads.get(id);
    if (!upload) throw new Refusal(404, 'notFound', 'This upload has ended.');
    const range = /^bytes (\d+)-(\d+)\/(\d+)$/.exec(context.req.header('content-range') ?? '');
    // The zeros only stand in for a header that is missing or malformed, which `!range` refuses
    // below.
    const [first = 0, last = 0, total = 0] = (range ?? []).slice(1).map(Number);
    const piece = Buffer.from(await context.req.arrayBuffer());
    // The next piece has to begin where the others end. After 100 bytes, a piece of 50 must say
    // `bytes 100-149`. A refused piece isn't kept, so the right one can still follow.
    const received = upload.pieces.reduce((sum, { length }) => sum + length, 0);
    if (!range || first !== received || last !== received + piece.length - 1) {
      throw new Refusal(400, 'invalidRange', 'This is not the next piece.');
    }
    upload.pieces.push(piece);
    // Positions count from 0: of 150 bytes the last is 149, and 149 + 1 makes the file whole.
    if (last + 1 < total) return null;
    // From here on the id is unknown, so a further piece gets a 404.
    this.uploads.delete(id);
    const { folder, title, pieces } = upload;
    const ref = { bucket: cloudBucket, name: `${folder.cloud}/${folder.email}/${title}` };
    const bytes = Buffer.concat(pieces);
    const content = { bytes, mimetype: 'application/json', cacheControl: 'no-store' };
    await this.files.save(serviceRole, ref, content, true);
    // Looked up again, for the size and time that the storage has given the file.
    return this.find(folder, title);
  }

  async read(folder: CloudFolder, title: string): Promise<Uint8Array<ArrayBuffer>> {
    return new Uint8Array(await this.files.read(await this.find(folder, title)));
  }
}
