/*
 * Times how long two tabs take to open in a real page, once for a business with 5,000 payments and
 * once for one with 50. Both pages use the same app, and the rows they read are answered by the
 * test itself, so neither the server's storage nor its queries are part of the result. Each
 * measured opening starts from the other tab.
 */
import type { Page } from 'playwright-core';

import { formatAmount } from '@/areas/brovik/records/money/formatAmount';
import { type App, createPerson, openPhone, press } from '@/e2e/phone';
import { leastRatio, type Rows } from './measure';
import { buildWithFeatures } from './setup/buildApps';
import { openWebApp } from './setup/webApp';

const day = 86_400_000;

/** Rows as the server has them after so many payments. */
function paymentsOf(count: number) {
  // Spreads the rows over 150 days up to now: row 151 is as old as row 1, one day. Fifty rows
  // reach back only 49 days.
  const at = (index: number) => new Date(Date.now() - (index % 150) * day).toISOString();
  const indexes = Array.from({ length: count }, (_, index) => index);
  const invoices = indexes.map((index) => ({
    ...{ id: `INV-${index}`, invoice_no: `INV-${index}`, client_uid: `client ${index % 400}` },
    ...{ client_name: `Client ${index % 400}`, total: 89_385, paid_amount: 89_385, balance: 0 },
    ...{ currency: 'NGN', payment_status: 'paid', generated_at: at(index), updated_at: at(index) },
  }));
  return {
    brovik_official_invoices: invoices,
    brovik_invoices: invoices.map((invoice) => ({ ...invoice, delivery_status: 'sent' })),
    cofra_payment_receipts: indexes.map((index) => ({
      ...{ id: `RCT-${index}`, reference: `VURE-${index}`, amount: 89_385, currency: 'NGN' },
      ...{ status: 'completed', created_at: at(index), paid_at: at(index), metadata: {} },
    })),
  };
}

/** The phone of a tailor who has been paid so often. */
async function openWorkshop(app: App, count: number): Promise<Page> {
  const person = await createPerson(app.address, `Tailor of ${count}`);
  const phone = await openPhone(app, { person });
  for (const [table, rows] of Object.entries(paymentsOf(count))) {
    // Answers with the full list whatever the query asks for, as the pattern leaves the parameters
    // open. It has to be in place before `goto`, or the first requests would reach the server.
    await phone.route(`**/rest/v1/${table}?*`, (route) => route.fulfill({ json: rows }));
  }
  await phone.goto(`${app.address}/features/brovik-manager/`);
  await press(phone, 'Tailor / Business');
  // The sum of all payments, 50 × 89,385 = 4,469,250 for the small one, appears only once every
  // row has been counted, so no loading is left for the measurement.
  await phone
    .getByText(formatAmount(count * 89_385))
    .first()
    .waitFor();
  return phone;
}

/** From the press on a tab until its text shows. */
const openingTime = (phone: Page, tab: string, text: string): Promise<number> =>
  phone.getByRole('tab', { name: tab, exact: true }).evaluate(async (element, shown) => {
    // Clock and click both run inside the page, which keeps the way between the test and the
    // browser out of the time.
    const start = performance.now();
    (element as HTMLElement).click();
    // Looks once per frame. A text that is on the page already would end this at once, which is
    // why callers open another tab first.
    while (!document.body.textContent?.includes(shown)) {
      await new Promise(requestAnimationFrame);
    }
    return performance.now() - start;
  }, text);

/**
 * Going to the other tab is awaited but its time is dropped; only the second opening is returned.
 */
const openReports = (phone: Page) => async () => {
  await openingTime(phone, 'Home', 'Billing Overview');
  return openingTime(phone, 'BI/Report', 'Business at a Glance');
};

const openHome = (phone: Page) => async () => {
  await openingTime(phone, 'BI/Report', 'Business at a Glance');
  return openingTime(phone, 'Home', 'Billing Overview');
};

export const rows: Rows = async () => {
  const app = await openWebApp(buildWithFeatures);
  const [many, few] = [await openWorkshop(app, 5000), await openWorkshop(app, 50)];
  const reports = await leastRatio(openReports(many), openReports(few));
  const home = await leastRatio(openHome(many), openHome(few));
  await app.close();
  return [
    {
      what: 'Opening the reports over 5,000 invoices',
      comparedWith: 'over 50',
      ratio: reports,
      limit: 2,
    },
    {
      what: 'Opening the dashboard over 5,000 invoices',
      comparedWith: 'over 50',
      ratio: home,
      limit: 2,
    },
  ];
};
