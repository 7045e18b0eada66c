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
    [app.server, app.browser] = await Promise.all([startEmptyServer(), launchBrowser()]);
    app.address = app.server.address;
    await prepare?.(app.address);
  });
  after(async () => {
    await app.browser.close();
    await app.server.stop();
  });
  return app;
}
