import { after, before } from 'node:test';

import type { LocalServer } from '../backend/server';
import { type App, launchBrowser } from './phone';
import { startEmptyServer } from './server';

interface StartedApp extends App {
  server: LocalServer;
}

/** Starts the product and a browser for the tests of one file. */
export function startApp(prepare?: (address: string) => Promise<void>): StartedApp {
  const app = {} as StartedApp;
  before(async () => {
    const browser = launchBrowser().then((launched) => {
      app.browser = launched;
    });
    app.server = await startEmptyServer();
    app.address = app.server.address;
    await browser;
    await prepare?.(app.address);
  });
  after(async () => {
    // Undefined if starting it failed. The other one must still end, or the process never does.
    await app.browser?.close();
    await app.server?.stop();
  });
  return app;
}
