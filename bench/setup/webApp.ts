/*
 * Puts a fresh build, a server that gets its folder and a browser together into one `App` that can
 * be closed.
 */
import { rmSync } from 'node:fs';

import { startOwnServer } from '@/backend/testing/ownServer';
import { type App, launchBrowser } from '@/e2e/phone';
import { buildWebApp } from './buildApps';

/** Builds the web app, and starts a server and a browser for it. */
export async function openWebApp(
  build = buildWebApp,
): Promise<App & { close: () => Promise<void> }> {
  const webDirectory = build();
  const [server, browser] = await Promise.all([
    startOwnServer({ ORVANTA_WEB_DIRECTORY: webDirectory }),
    launchBrowser(),
  ]);
  return {
    browser,
    address: server.address,
    // The folder goes last, when neither the browser nor the server is meant to need it.
    async close() {
      await browser.close();
      server.stop();
      rmSync(webDirectory, { recursive: true });
    },
  };
}
