/*
 * Compares the built app with an empty page of the same toolkit, by the time to the first text and
 * by the size of the scripts. Each build gets its own local server, and one browser opens both.
 * The results are ratios, as both sides share the computer's speed. Servers, browser and build
 * folder are cleaned up only after everything has been measured.
 */
import { existsSync, readFileSync, rmSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { extname, join } from 'node:path';
import type { Browser } from 'playwright-core';

import { launchBrowser } from '@/e2e/phone';
import { leastRatio, type Rows } from './measure';
import { buildApps, scriptSize, startScriptSize } from './setup/buildApps';

/** Milliseconds until a new phone shows the text. */
async function startTime(browser: Browser, address: string, text: string): Promise<number> {
  // A new context has no storage or cache, so each run is a first start.
  const context = await browser.newContext();
  const page = await context.newPage();
  const devtools = await context.newCDPSession(page);
  // Roughly how much slower a phone is than a computer.
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: 4 });
  await page.goto(address, { waitUntil: 'commit' });
  // The function returns the page's own clock once the text is there, and a number above zero ends
  // the wait. The clock counts from the start of the navigation, so the way back to this process
  // isn't included.
  const shown = await page.waitForFunction(
    (wanted) => document.body?.innerText.includes(wanted) && performance.now(),
    text,
  );
  const time = Number(await shown.jsonValue());
  await context.close();
  return time;
}

/** Serves a folder's files, and its index page for all other addresses. */
async function listen(folder: string) {
  const server = createServer(({ url = '/' }, response) => {
    // "/" and "/bcg" have no extension and get index.html; "/main.js" gets the file itself.
    const file = join(folder, extname(url) ? url : 'index.html');
    response.setHeader('content-type', extname(file) === '.js' ? 'text/javascript' : 'text/html');
    response.end(existsSync(file) ? readFileSync(file) : '');
  });
  // Port 0 lets the system choose a free one, so both servers can run at once.
  await new Promise<void>((resolve) => server.listen(0, resolve));
  const { port } = server.address() as AddressInfo;
  return { address: `http://localhost:${port}`, close: () => server.close() };
}

const megabytes = (bytes: number) => `${(bytes / 1e6).toFixed(1)} MB`;

export const rows: Rows = async () => {
  const { app, empty } = buildApps();
  const [appServer, emptyServer, browser] = await Promise.all([
    listen(app),
    listen(empty),
    launchBrowser(),
  ]);
  const start = await leastRatio(
    () => startTime(browser, appServer.address, 'END USER LICENCE AGREEMENT'),
    () => startTime(browser, emptyServer.address, 'Nothing else'),
  );
  const webSize = startScriptSize(app);
  const androidSize = scriptSize(join(app, '_expo/static/js/android'));
  const emptyAndroidSize = scriptSize(join(empty, 'android'));
  const emptyWebSize = scriptSize(empty);

  await browser.close();
  appServer.close();
  emptyServer.close();
  rmSync(join(app, '..'), { recursive: true });
  const comparedWith = 'an empty page of the same toolkit';
  return [
    { what: 'From the start to the first screen', comparedWith, ratio: start, limit: 5 },
    {
      what: `The web script of ${megabytes(webSize)} that loads at the start`,
      comparedWith,
      ratio: webSize / emptyWebSize,
      limit: 3.5,
    },
    {
      what: `The Android script of ${megabytes(androidSize)}`,
      comparedWith,
      ratio: androidSize / emptyAndroidSize,
    },
  ];
};
