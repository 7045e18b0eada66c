/*
 * Compares a workshop of 2,000 jobs with one of 50, in the time to open the list and in frame
 * times while scrolling it. Jobs are posted straight to the server, then each phone loads them
 * through the app. Opening is measured before scrolling, and both phones stay open throughout
 * because the turns alternate between them.
 */
import type { Page } from 'playwright-core';

import { brovikOrderToRow } from '@/areas/brovik/records/work/orders';
import { type App, createPerson, openPhone, press } from '@/e2e/phone';
import { leastRatio, type Rows } from './measure';
import { buildWithFeatures } from './setup/buildApps';
import { frameTime } from './setup/frameTime';
import { openWebApp } from './setup/webApp';

const statuses = ['pending', 'cutting', 'sewing', 'ready', 'delivered'];

/**
 * A higher index means an older job, a minute apart, so "Client 0" is the newest. The statuses go
 * round: job 7 is "sewing" and 7 minutes old.
 */
const jobOf = (business: string, index: number) =>
  brovikOrderToRow({
    id: `${business} ${index}`,
    serialNo: `BM-${100_000 + index}`,
    businessUid: business,
    clientName: `Client ${index}`,
    garmentType: 'Agbada',
    description: 'Wine aso-oke for the owambe on Saturday, gold thread at the neck',
    status: statuses[index % statuses.length],
    totalAmount: 85_000,
    createdAt: Date.now() - index * 60_000,
  });

/** The phone of a tailor with this many jobs, which it has loaded. */
async function openWorkshop(app: App, count: number): Promise<Page> {
  const person = await createPerson(app.address, `Tailor of ${count}`);
  const headers = { 'x-orvanta-session': person.token, 'content-type': 'application/json' };
  // Sent in portions of at most 250: 2,000 jobs take eight requests, 50 take one. `start + index`
  // carries the numbering on across portions.
  for (let start = 0; start < count; start += 250) {
    const length = Math.min(250, count - start);
    const rows = Array.from({ length }, (_, index) => jobOf(person.id, start + index));
    const url = `${app.address}/rest/v1/brovik_orders`;
    const { ok } = await fetch(url, { method: 'POST', headers, body: JSON.stringify(rows) });
    // A refused portion ends the run, as a shorter list would make the ratio meaningless.
    if (!ok) throw new Error('The server takes no orders.');
  }
  const phone = await openPhone(app, { person });
  await phone.goto(`${app.address}/features/brovik-manager/`);
  await press(phone, 'Tailor / Business');
  await phone.getByRole('tab', { name: 'Orders', exact: true }).tap();
  // The larger list may take long to load, hence the limit of two minutes.
  await phone.getByText('Client 0 · 1 piece(s)').waitFor({ timeout: 120_000 });
  return phone;
}

/** From the press on the tab until its first job shows. */
async function openingTime(phone: Page): Promise<number> {
  await phone.getByRole('tab', { name: 'Home', exact: true }).tap();
  // The old list has to be gone first. Otherwise the loop below would find its "Client 0" at once
  // and measure nothing.
  await phone.getByText('My Jobs').waitFor({ state: 'detached' });
  return phone.getByRole('tab', { name: 'Orders', exact: true }).evaluate(async (tab) => {
    const start = performance.now();
    (tab as HTMLElement).click();
    while (!document.body.textContent?.includes('Client 0 ·')) {
      // Looks again once per frame, so the result is only as fine as the length of a frame.
      await new Promise(requestAnimationFrame);
    }
    return performance.now() - start;
  });
}

const scroll = (phone: Page) => async () => {
  // The wheel acts on what is under the pointer.
  await phone.mouse.move(200, 500);
  // Four turns down, four up, four down and two up: a run takes about 1.1 seconds and ends 1,000
  // pixels lower, unless the end of the list stops it.
  for (let turn = 0; turn < 14; turn++) {
    await phone.mouse.wheel(0, turn % 8 < 4 ? 500 : -500);
    await phone.waitForTimeout(80);
  }
};

export const rows: Rows = async () => {
  const app = await openWebApp(buildWithFeatures);
  const [many, few] = [await openWorkshop(app, 2000), await openWorkshop(app, 50)];
  const opening = await leastRatio(
    () => openingTime(many),
    () => openingTime(few),
  );
  const scrolling = await leastRatio(
    () => frameTime(many, scroll(many)),
    () => frameTime(few, scroll(few)),
  );
  await app.close();
  return [
    {
      what: 'Opening the list of 2,000 jobs',
      comparedWith: 'one of 50',
      ratio: opening,
      limit: 1.5,
    },
    {
      what: 'A frame while scrolling through it',
      comparedWith: 'one of 50',
      ratio: scrolling,
      limit: 1.1,
    },
  ];
};
