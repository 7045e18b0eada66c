import { after, before, test } from 'node:test';
import type { Browser, Page } from 'playwright-core';

import type { LocalServices } from '../backend/server';
import { actOutside, createPerson, launchBrowser, openPhone, remember } from './phone';
import { startEmptyServices } from './services';

let services: LocalServices;
let browser: Browser;

before(async () => {
  [services, browser] = await Promise.all([startEmptyServices(), launchBrowser()]);
});

after(async () => {
  await browser.close();
  await services.stop();
});

const picture = (phone: Page, name: string) =>
  phone.screenshot({ path: `e2e/screenshots/shell-${name}.png` });

test('a new phone asks for the agreement, and then for a way in', async () => {
  const phone = await openPhone(browser, services.address);
  await phone.getByText('END USER LICENCE AGREEMENT').waitFor();
  await picture(phone, 'agreement');
  await phone.getByText('Acceptance', { exact: true }).scrollIntoViewIfNeeded();
  await phone.getByRole('button', { name: 'Accept & Continue' }).tap();
  await phone.waitForURL('**/auth');
  await picture(phone, 'sign-in');
});

test('a signed-in person has four tabs, also offline, and comes back to the last one', async () => {
  const ann = await createPerson(services.address, 'Ann Obi');
  const phone = await openPhone(browser, services.address, { person: ann });
  for (const tab of ['Chat', 'Services', 'Settings', 'Dashboard', 'Services']) {
    await phone.getByRole('tab', { name: tab }).tap();
  }
  await picture(phone, 'tabs');
  await phone.waitForURL('**/services');
  await phone.waitForTimeout(200);
  await phone.goto(services.address);
  await phone.waitForURL('**/services');

  await phone.context().setOffline(true);
  await phone.getByRole('tab', { name: 'Dashboard' }).tap();
  await picture(phone, 'offline');
  await phone.context().setOffline(false);
});

test('a revoked phone is asked to restore access', async () => {
  const bob = await createPerson(services.address, 'Bob Ade');
  const phone = await openPhone(browser, services.address, { person: bob });
  await phone.getByRole('tab', { name: 'Chat' }).waitFor();
  await actOutside(services.address, 'accounts/revoke', bob.id);
  await phone.reload();
  await phone.getByText('Restore access to your account.').waitFor();
  await picture(phone, 'restore-access');
  await phone.getByRole('button', { name: 'Verify existing account' }).tap();
  await phone.waitForURL('**/auth');
});

test('what the phone cannot read is left as it is, and can be tried again', async () => {
  const phone = await openPhone(browser, services.address);
  const accepted = { 'orvanta:eula:accepted:v1.0': 'accepted' };
  await remember(phone, services.address, { ...accepted, 'orvanta-store': '{"version":9}' });
  await phone.goto(services.address);
  await phone.getByText('Unable to open Orvanta. Try again.').waitFor();
  await picture(phone, 'try-again');

  const repaired = await phone.context().newPage();
  await remember(repaired, services.address, { 'orvanta-store': '{"state":{}}' });
  await phone.getByRole('button', { name: 'Try again' }).tap();
  await phone.waitForURL('**/auth');
});
