/*
 * Tells phones whether the dashboard shows a logo of its own, serves that image, and offers a
 * panel to switch it on or off. Everything hangs on the version in ov_branding: it forms the etag
 * and is part of the logo's address. Each switch raises it, which is how phones learn that their
 * copy is out of date.
 */
import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { Hono } from 'hono';

import type { ReplyOf } from '../../../contract/api';
import type { appBranding } from '../../../contract/telemetry';
import type { Database } from '../../hosted/database';
import type { Backend, DevPanel, DevRow } from '../area';

const logoFile = join(__dirname, '../../../assets/icon.png');

async function readBranding(database: Database) {
  const [branding] = await database.query<{ version: number; isActive: boolean }>(
    'select version, is_active as "isActive" from ov_branding',
  );
  // The row has to exist already, as the code here only updates it.
  if (!branding) throw new Error('There is no branding.');
  return branding;
}

/** The logo in the dashboard's header. Phones ask once a day. */
export function addBrandingRoutes(router: Hono, { database }: Backend): void {
  router.get('/auth/app-branding', async (context) => {
    const { version, isActive } = await readBranding(database);
    // With version 3 the tag is "branding-3", and a phone that sends it back gets an empty 304.
    // After a switch the version is 4, the tags differ, and the full reply is sent.
    const etag = `"branding-${version}"`;
    if (context.req.header('if-none-match') === etag) return context.body(null, 304, { etag });
    // The version in the query gives each version its own address, so a cached image isn't taken
    // for the new one. The image route itself ignores it.
    const logo = new URL(`/api/auth/app-branding/logo.png?v=${version}`, context.req.url);
    const reply: ReplyOf<typeof appBranding> = {
      branding: {
        version,
        status: isActive ? 'active' : 'inactive',
        dashboardHeaderLogoUrl: isActive ? logo.href : '',
      },
    };
    return context.json({ ok: true, ...reply }, 200, { etag });
  });

  router.get('/auth/app-branding/logo.png', async (context) =>
    context.body(new Uint8Array(await readFile(logoFile)), 200, { 'content-type': 'image/png' }),
  );
}

/**
 * Flag and version change in one statement, so a reader can't see one without the other.
 */
const change = (isActive: boolean) => (backend: Backend) =>
  backend.database.query('update ov_branding set version = version + 1, is_active = $1', [
    isActive,
  ]);

export const brandingPanel: DevPanel = {
  id: 'branding',
  title: 'Logo',
  hint: 'Give the dashboard another logo. Phones look for it once a day.',
  rows: async ({ database }) => {
    const { version, isActive } = await readBranding(database);
    const title = isActive ? 'A logo of its own' : 'The app’s logo';
    const actions: DevRow['actions'] = isActive
      ? { hide: 'Show the app’s logo' }
      : { show: 'Show another logo' };
    return [{ key: 'logo', title, details: `Version ${version}`, actions }];
  },
  actions: { show: change(true), hide: change(false) },
};
