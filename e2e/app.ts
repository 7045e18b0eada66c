import { after, before } from 'node:test';

import type { LocalServices } from '../backend/server';
import { type App, launchBrowser } from './phone';
import { startEmptyServices } from './services';

interface StartedApp extends App {
  services: LocalServices;
}

/** The product and a browser for the tests of one file, which begin when all is prepared. */
export function startApp(prepare?: (address: string) => Promise<void>): StartedApp {
  const app = {} as StartedApp;
  before(async () => {
    [app.services, app.browser] = await Promise.all([startEmptyServices(), launchBrowser()]);
    app.address = app.services.address;
    await prepare?.(app.address);
  });
  after(async () => {
    await app.browser.close();
    await app.services.stop();
  });
  return app;
}
