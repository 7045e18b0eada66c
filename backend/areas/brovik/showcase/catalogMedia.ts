/*
 * Answers the phone's calls about catalogue media: how much room is left, adding a file and
 * removing one. The limits come from a policy row in the database, while the usage is counted
 * afresh from the stored files. An upload is stored first and measured afterwards, and is taken
 * away again if it breaks a limit. The checks of one business take turns, so that each sees what
 * the one before it left.
 */
import { randomUUID } from 'node:crypto';

import {
  addCatalogMedia,
  catalogMediaKey,
  catalogMediaProblem,
  catalogStorage,
  removeCatalogMedia,
} from '../../../../contract/catalogMedia';
import { type CatalogPolicy, catalogLimits } from '../../../../contract/catalogPolicy';
import { isSmallCopy, smallCopyOf } from '../../../../contract/smallPictures';
import { type Database, serviceRole } from '../../../hosted/database';
import type { StoredFile } from '../../../hosted/storage/files';
import { Turns } from '../../../hosted/turns';
import type { Answer } from '../../answer';
import { type Backend, Refusal } from '../../area';
import { type Fields } from '../../fields';
import { withLength } from './videoLength';

const bucket = 'brovik-catalog';

const sizeOf = (stored: StoredFile[]) =>
  stored.reduce((sum, { metadata }) => sum + metadata.size, 0);

/** What the office allows. Without limits, nobody can upload anything. */
export async function readCatalogPolicy(database: Database) {
  const [stored] = await database.query<{ policyVersion: number; policy: Fields }>(
    `select policy_version as "policyVersion", catalog_media_policy as policy
     from brovik_policies where id = 'default'`,
  );
  // A missing row or one that doesn't decode gives no tier, and neither does `enabled: false`. A
  // policy without `enabled` counts as switched on.
  const limits = catalogLimits.decode(stored?.policy);
  const tier: CatalogPolicy | undefined =
    limits.ok && stored?.policy.enabled !== false ? limits.value : undefined;
  return { configured: Boolean(tier), policyVersion: stored?.policyVersion ?? 0, tier };
}

async function requireOwnEntry(database: Database, id: string, me: string): Promise<void> {
  // An id without a row passes, so files can be uploaded before their entry is saved. `is distinct
  // from` also refuses an entry whose owner is null, which `<>` would let through.
  const sql = 'select from brovik_catalog where id = $1 and tailor_uid is distinct from $2';
  if ((await database.query(sql, [id, me])).length) {
    throw new Refusal(403, 'not_yours', 'This Catalog entry belongs to another business.');
  }
}

/** Each business has a folder, with one for each entry in it. */
export function answerCatalogMedia(answer: Answer, { database, files }: Backend): void {
  // Small copies don't count against the allowance.
  const listMedia = async (me: string) =>
    (await files.list(serviceRole, bucket, `${me}/`)).filter(({ name }) => !isSmallCopy(name));

  answer(catalogStorage, async (_request, { me }) => {
    const policy = await readCatalogPolicy(database);
    const usedBytes = sizeOf(await listMedia(me));
    const allocatedBytes = policy.tier?.storageBytes ?? 0;
    // Usage can exceed the allowance if the limits are lowered later, and the phone shouldn't get
    // a negative number.
    const remainingBytes = Math.max(0, allocatedBytes - usedBytes);
    return { policy, storage: { usedBytes, allocatedBytes, remainingBytes } };
  });

  // Two uploads at a time could pass the same free place.
  const checks = new Turns((own) => own < 1);

  answer(addCatalogMedia, async (request, { me, file, header }) => {
    const { catalogEntryId, mediaType, caption, mediaId = randomUUID(), small } = request;
    await requireOwnEntry(database, catalogEntryId, me);
    const { tier } = await readCatalogPolicy(database);
    if (!tier) {
      const missing = 'Ridaviv Ozozaz has not configured Catalog media limits yet.';
      throw new Refusal(409, 'no_policy', missing);
    }
    const [mimeType = ''] = file.type.split(';');
    const storageKey = catalogMediaKey(me, catalogEntryId, mediaId);
    let durationSeconds = 0;
    // Nothing is read yet at this point. The length becomes known while `files.save` draws the
    // pieces, so durationSeconds can't be used before that has finished.
    const bytes = withLength(file.content, (seconds) => {
      if (mediaType === 'video') durationSeconds = seconds;
    });
    const upload = { bytes, mimetype: mimeType, cacheControl: 'max-age=31536000' };
    await files.save(serviceRole, { bucket, name: storageKey }, upload, false);

    // The list already has this file and others that arrived with it. With nine pictures stored
    // and eight allowed, the first in turn sees eight others and is removed, and the rest then
    // pass.
    const sizeBytes = await checks.take(me, async () => {
      const stored = await listMedia(me);
      const others = stored.filter(({ name }) => name !== storageKey);
      // The slash at the end keeps the files of an entry CAT-10 out of the count for CAT-1.
      const folder = `${me}/${catalogEntryId}/`;
      const count = others.filter(
        ({ name, metadata }) => name.startsWith(folder) && metadata.mimetype.startsWith(mediaType),
      ).length;
      // The size as the storage recorded it, not as the phone claims: 1,500 bytes in all less 500
      // of the others make 1,000.
      const size = sizeOf(stored) - sizeOf(others);
      const problem = catalogMediaProblem(
        { type: mediaType, mimeType, sizeBytes: size, durationSeconds },
        tier,
        { count, usedBytes: sizeOf(others) },
      );
      if (!problem) return size;
      // Has to happen within the turn, or the next check would still count this file.
      await files.remove(serviceRole, bucket, [storageKey]);
      throw new Refusal(422, 'over_limit', problem.message);
    });
    // Comes after the check, so a refused upload leaves no small copy behind. The copy needs bytes
    // of its own, as the stream in `upload` is used up by now.
    if (small) {
      const copy = { ...upload, bytes: Buffer.from(small, 'base64'), mimetype: 'image/jpeg' };
      await files.save(serviceRole, { bucket, name: smallCopyOf(storageKey) }, copy, false);
    }
    const url = `http://${header('host')}/storage/v1/object/public/${bucket}/${storageKey}`;
    const media = { mediaId, storageKey, url, type: mediaType, caption, sizeBytes };
    return { media: { ...media, ...(durationSeconds > 0 && { durationSeconds }) } };
  });

  answer(removeCatalogMedia, async ({ catalogEntryId, storageKey }, { me }) => {
    // The key begins with the owner's id and the entry's, so a foreign file is refused without
    // asking the database.
    if (!storageKey.startsWith(`${me}/${catalogEntryId}/`)) {
      throw new Refusal(403, 'not_yours', 'This file belongs to another Catalog entry.');
    }
    // The phone may have had no answer when it saved the entry.
    const [file] = await database.query<{ name: string; isShown: boolean }>(
      'select name, is_shown_by_work(name) as "isShown" from current_name($1) name',
      [storageKey],
    );
    // Ends without an error in both cases: a repeated removal finds nothing, and a file that a
    // work still shows has to stay.
    if (!file || file.isShown) return;
    await files.remove(serviceRole, bucket, [file.name, smallCopyOf(file.name)]);
  });
}
