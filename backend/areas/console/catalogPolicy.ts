import type { Hono } from 'hono';

import {
  type CatalogPolicy,
  catalogPolicy,
  changeCatalogPolicy,
} from '../../../contract/catalogPolicy';
import { type Backend, Refusal } from '../area';
import { answerSignedIn } from '../request';
import { requireRole } from './requireRole';

const limits = [
  'storageBytes',
  'maxPicturesPerEntry',
  'maxVideosPerEntry',
  'maxPictureBytes',
  'maxVideoBytes',
  'maxVideoDurationSeconds',
] as const;

const isLimit = (value: unknown) => Number.isSafeInteger(value) && Number(value) >= 0;

/** The media API's rules for catalogues, which only chiefs see and change. */
export function addCatalogPolicyRoutes(router: Hono, { database }: Backend): void {
  const answer = answerSignedIn(router, database);

  answer(catalogPolicy, async ({ me }) => {
    await requireRole(database, me, 'super_admin');
    const [stored] = await database.query<{ policy: CatalogPolicy; policyVersion: number }>(
      'select policy, version as "policyVersion" from catalog_media_policy',
    );
    return stored ?? { policyVersion: 0 };
  });

  answer(changeCatalogPolicy, async ({ me, fields, texts }) => {
    await requireRole(database, me, 'super_admin');
    const unreadable = limits.find((name) => !isLimit(fields[name]));
    if (unreadable) throw new Refusal(422, 'bad_limit', `${unreadable} is not a valid limit.`);
    const policy = {
      ...Object.fromEntries(limits.map((name) => [name, fields[name]])),
      allowedImageMimeTypes: texts('allowedImageMimeTypes'),
      allowedVideoMimeTypes: texts('allowedVideoMimeTypes'),
    };
    const [stored] = await database.query<{ policyVersion: number }>(
      `insert into catalog_media_policy (policy) values ($1)
       on conflict (id) do update
       set policy = excluded.policy, version = catalog_media_policy.version + 1
       returning version as "policyVersion"`,
      [policy],
    );
    if (!stored) throw new Error('The policy could not be stored.');
    return stored;
  });
}
