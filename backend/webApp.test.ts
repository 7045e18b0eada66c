/*
 * Asks a Hono app for files from a temporary folder, without a network, and checks for how long
 * browsers may keep each answer.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { Hono } from 'hono';

import { serveWebApp } from './webApp';

const folder = mkdtempSync(join(tmpdir(), 'orvanta-web-'));
const script = '/_expo/static/js/web/index-c661f89535457d911138fae4bf658578.js';

beforeAll(() => {
  for (const path of [script, '/index.html', '/features/kelbo/main.js']) {
    mkdirSync(dirname(join(folder, path)), { recursive: true });
    writeFileSync(join(folder, path), 'x');
  }
});
afterAll(() => rmSync(folder, { recursive: true }));

test('browsers keep what never changes, and ask whether the rest has', async () => {
  const app = new Hono().get('*', ...serveWebApp(folder));
  const { headers } = await app.request(script);
  expect(headers.get('cache-control')).toContain('immutable');
  // No file was written for the first path, and the second is a script without a long row of
  // digits in its name. Both answers need an etag, which the next request sends back to get a 304.
  for (const path of ['/messages', '/features/kelbo/main.js']) {
    const first = await app.request(path);
    expect(first.headers.get('cache-control')).toBe('no-cache');
    const known = { 'if-none-match': first.headers.get('etag') ?? '' };
    expect(await app.request(path, { headers: known })).toMatchObject({ status: 304 });
  }
});
